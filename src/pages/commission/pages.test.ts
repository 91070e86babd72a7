import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { clockOn } from '#sandbox/backend/core/clock'
import { answerDialog, typeInto } from '#sandbox/hands'
import { loadPages } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { createWithdraw, WALLET_WITHDRAW } from '@/tamsel/api/member/user'
import { createBrokerageWithdraw } from '@/tamsel/api/trade/brokerage'

const backend = useStandIn()
const open = await loadPages(
  backend,
  '/pages/commission/commission-ranking',
  '/pages/commission/goods',
  '/pages/commission/order',
  '/pages/commission/promoter',
  '/pages/commission/team',
  '/pages/commission/wallet',
  '/pages/commission/withdraw',
)
const COMMISSION = '/trade/brokerage-record/get-product-brokerage-price'
const CREATE = '/trade/brokerage-withdraw/create'

// A ledger lists today alone, which soon after midnight is next to nothing.
beforeEach(() => vi.setSystemTime(clockOn(Date.now(), '12:00')))
afterEach(() => void vi.useRealTimers())

async function opened(url: string) {
  await backend.signIn()
  const page = await open(url)
  return { ...page, rows: () => [...page.root.querySelectorAll('li')].map(row => row.textContent) }
}

test.each([
  ['goods', '/pages/commission/goods', 16],
  ['orders', '/pages/commission/order', 12],
])('the promoted %s go on past the first page', async (_, url, count) => {
  const { rows, reachBottom } = await opened(url)
  expect(rows()).toHaveLength(8)
  reachBottom()
  await backend.settled()
  expect(rows()).toHaveLength(count)
})

test('a commission that is known outlasts a return, which asks for none', async () => {
  const { rows, cover, uncover } = await opened('/pages/commission/goods')
  const before = rows()
  expect(before[0]).toMatch(/预计佣金：[\d.]+/)
  await backend.fail(COMMISSION, { status: 500, times: 99 })
  const { length } = await backend.calls(COMMISSION)
  cover()
  uncover()
  await backend.settled()
  expect([rows(), (await backend.calls(COMMISSION)).length]).toEqual([before, length])
})

test('a name that is still being typed does not filter the next page of the team', async () => {
  const { root, rows, reachBottom } = await opened('/pages/commission/team')
  await typeInto(root, '会员名称', '白')
  reachBottom()
  await backend.settled()
  expect(rows()).toHaveLength(11)
})

test('a transfer to the balance that is declined or refused is none, and its sheet stays open', async () => {
  const { root, rows, tap } = await opened('/pages/commission/wallet')
  const before = rows()
  await tap('转余额')
  await typeInto(root, '请输入金额', '16.1')
  await tap('确定')
  answerDialog('dismiss')
  await backend.settled()
  expect(await backend.calls(CREATE)).toEqual([])

  await backend.fail(CREATE, { answer: { code: 1, msg: '今日次数已用完' } })
  await tap('确定')
  answerDialog('confirm')
  await backend.settled()
  expect([backend.toast(), rows()]).toEqual(['今日次数已用完', before])
  await tap('确定')
  answerDialog('confirm')
  await backend.settled()
  expect(rows()[0]).toContain('钱包余额16.10')
})

test('while the backend names no way to withdraw, none can be chosen', async () => {
  await backend.fail('/trade/config/get', { answer: { code: 0, data: { brokerageWithdrawTypes: null } } })
  const { root, tap } = await opened('/pages/commission/withdraw')
  await tap('提现至')
  const ways = [...root.querySelectorAll<HTMLButtonElement>('[role=radio]')]
  expect(ways.map(({ disabled }) => disabled)).toEqual(Array(6).fill(true))
})

test('what was cashed out of the wallet is no withdrawal of commission', async () => {
  await backend.signIn()
  await granted(
    createWithdraw({ ...WALLET_WITHDRAW, price: 7700, userAccount: 'lin@mail.example', userName: '林知夏' }),
  )
  const { rows } = await opened('/pages/commission/wallet?type=2')
  expect(rows().filter(row => row?.includes('77.00'))).toEqual([])
  expect(rows()).not.toEqual([])
})

test.each([
  ['by commission', '/pages/commission/commission-ranking', ['第1名', '第2名', '第3名', '4']],
  ['by team, below the podium,', '/pages/commission/promoter', ['4', '5', '6', '7']],
])('the ranking %s counts its places right', async (_, url, places) => {
  const { root } = await opened(url)
  const signs = [...root.querySelectorAll<HTMLImageElement>('.v-card .place')]
  expect(signs.slice(0, 4).map(({ alt, textContent }) => alt || textContent)).toEqual(places)
})

test('a withdrawal of commission is no promoted order', async () => {
  await backend.signIn()
  await granted(createBrokerageWithdraw({ type: '1', price: 1000 }))
  const { root, rows } = await opened('/pages/commission/order')
  expect(root.textContent).toContain('累计推广订单（单）12')
  expect(rows().filter(row => row?.includes('提现'))).toEqual([])
})

test('commission that could not be read is unknown, not 0', async () => {
  await backend.fail('/trade/brokerage-user/get-summary', { status: 500, times: 9 })
  const { root } = await opened('/pages/commission/team')
  expect(root.textContent).toMatch(/推广人数--.*一级\(--\)/)
})
