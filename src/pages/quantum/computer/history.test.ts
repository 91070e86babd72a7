import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { fetchHistoryRows } from './history'

const backend = useStandIn()
const EVENTS = '/energy/quantum/history/events'
const LEDGER = '/energy/asset/ledger'
/**
 * The JSON breaks off in the middle. Such a record must still give a row, with dashes in place of
 * its figures.
 */
const BROKEN = [{ id: 1, eventType: 'OTHER', detail: '{"batteryAm' }]

test.each([
  ['BURN', EVENTS, BROKEN, { subtitle: '消耗 — 电池', time: '—' }],
  ['BURN', EVENTS, [{ eventType: 'BOOST_USE', detail: { actualMs: 75_000 } }], { subtitle: '缩短 01:15' }],
  ['FEE', EVENTS, BROKEN, { subtitle: '订单 —', amount: '—' }],
  [
    'FEE',
    EVENTS,
    [{ detail: '{"transferOrderId":5,"decision":{"discountAmount":"1.50"}}' }],
    { subtitle: '订单 5', amount: '1.5' },
  ],
  [
    'TASK',
    '/energy/quantum/history/tasks',
    [{ status: 'SETTLING', outputCompute: 12 }],
    { status: '结算中', amount: '—', positive: false },
  ],
  [
    'TASK',
    '/energy/quantum/history/tasks',
    [{ status: 'RUNNING', outputCompute: 12 }],
    { status: '计算中', amount: '—' },
  ],
  [
    'FRAGMENT',
    LEDGER,
    { list: [{ changeAmount: '-5' }] },
    { title: '碎片变动', status: '已消耗', amount: '-5', positive: false },
  ],
  [
    'FRAGMENT',
    LEDGER,
    { list: [{ changeAmount: 12.5, remark: '通关' }] },
    { title: '通关', status: '已获得', amount: '+12.5' },
  ],
] as const)('a record under %s (%#)', async (category, path, data, row) => {
  await backend.signIn()
  // `fail` sets the whole answer of the path here, with code 0 and the data of the case, so it has
  // to come before the fetch.
  await backend.fail(path, { answer: { code: 0, data } })
  expect(await fetchHistoryRows(category, { pageNo: 1, pageSize: 20 })).toMatchObject([row])
})
