/*
 * Checks the wording of the pledge button, the formatting of amounts, and how usePledge behaves
 * when answers are refused, lost or late. The first two are table tests of plain functions. The
 * others mount usePledge, let the first read settle, plant a fault on the pledge request and then
 * confirm the dialog. Several switch members midway, since what belongs to one member must not
 * show for the next.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { answerDialog } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import type { MerchantPledge } from '@/tamsel/api/energy/merchant-onboarding'
import { useUserStore } from '@/tamsel/stores/user'
import { formatComputeAmount, normalizePledgeStatus, resolveMerchantButton } from './pledge'
import { usePledge } from './use-pledge'

const backend = useStandIn()
const PLEDGE = '/energy/merchant-onboarding/pledge'

/**
 * The action is not awaited before the dialog is answered: it waits for that answer itself, and
 * the two would block each other.
 */
function confirmed(action: () => Promise<unknown>) {
  const pledging = action()
  answerDialog('confirm')
  return pledging
}

// Rows that set two conditions fix the order of the checks: signed out beats loading, and loading
// beats a made pledge. An unknown status counts as NOT_PLEDGED, and the string 'true' does not
// count as permission.
test.each([
  [{}, { isLogin: false, loading: true }, '登录后封存算力入驻', false],
  [{ status: 'PLEDGED' }, { loading: true }, '正在查询算力余额…', true],
  [{}, { submitting: true }, '封存处理中…', true],
  [{ status: 'PLEDGED' }, {}, '联系客服开通商家账户', false],
  [{ status: 'INCONSISTENT', pledgeAmount: 0 }, {}, '联系客服处理封存状态', false],
  [{ pledgeAmount: 0 }, {}, '封存金额暂不可用', true],
  [{ pledgeAmount: -1 }, {}, '封存金额暂不可用', true],
  [{ pledgeAmount: '一千' }, {}, '封存金额暂不可用', true],
  [{ status: 'SOMETHING_NEW' }, {}, '立即封存 1000 算力', false],
  [{ canPledge: 'true' }, {}, '可用算力不足 1000', true],
])('%j while %j reads "%s"', (answer, moment, label, disabled) => {
  const status = normalizePledgeStatus({ pledgeAmount: '1000.000', canPledge: true, ...answer } as MerchantPledge)
  expect(resolveMerchantButton(status, { isLogin: true, ...moment })).toMatchObject({ label, disabled })
})

// Rounding to six decimals comes before grouping, so 999.9999996 becomes 1000 first and then gets
// its comma.
test.each([
  [1234567.1234567, '1,234,567.123457'],
  ['999.9999996', '1,000'],
  [undefined, '0'],
])('the balance %s reads %s', (balance, text) => expect(formatComputeAmount(balance)).toBe(text))

test('a pledge that the backend refuses is not called made', async () => {
  await backend.signIn()
  const { state, merchantPledgeAction } = inPage(usePledge).result
  await backend.settled()
  await backend.fail(PLEDGE, { answer: { code: 1_020_005_002, msg: '可用算力不足' } })
  await confirmed(merchantPledgeAction)
  expect([backend.toast(), state.value.availableBalance]).toEqual(['可用算力不足', '3680.125'])
})

test('a pledge whose answer is lost shows as made, and to that member only', async () => {
  await backend.signIn()
  const { state, merchantPledgeAction } = inPage(usePledge).result
  await backend.settled()
  // The request goes through but its answer is dropped, so PLEDGED can come only from the reload
  // that follows.
  await backend.fail(PLEDGE, { drop: true })
  await confirmed(merchantPledgeAction)
  expect(state.value.status).toBe('PLEDGED')

  useUserStore().logout()
  await backend.settled()
  // After the logout the state comes from the visitor's configuration, which has an amount but no
  // balance.
  expect(state.value).toMatchObject({ status: 'NOT_PLEDGED', pledgeAmount: '1000', pledgedBalance: '0' })
})

test("the next member is shown nothing of a former one's pledge that is answered late", async () => {
  await backend.signIn()
  const { state, merchantPledgeAction } = inPage(usePledge).result
  await backend.settled()
  // The answer stays open for a second, long enough for another member to sign in before it
  // arrives.
  await backend.fail(PLEDGE, { delayMs: 1000 })
  const pledging = confirmed(merchantPledgeAction)
  // The request must have left under the first member. Signing in earlier would test a different
  // case.
  await vi.waitFor(async () => expect(await backend.calls(PLEDGE)).toHaveLength(1), { interval: 5, timeout: 5000 })
  await backend.signIn(10002)
  await pledging
  await backend.settled()
  expect([state.value.status, state.value.availableBalance, backend.toast()]).toEqual([
    'NOT_PLEDGED',
    '46.5',
    undefined,
  ])
})

test('whoever signs in on the page is told of their own compute, once it is known', async () => {
  const { record, button } = inPage(usePledge).result
  await backend.settled()
  expect(button.value.type).toBe('LOGIN')

  await backend.fail('/energy/merchant-onboarding/status', { delayMs: 50 })
  await backend.signIn()
  await nextTick()
  // The former data is cleared as soon as the member changes, so the visitor's state is not shown
  // while the delayed read runs.
  expect([record.data, button.value.type]).toEqual([undefined, 'LOADING'])

  await backend.signIn(10002)
  await backend.settled()
  // The balance of 46.5 is that of the second member, although the first one's read was started
  // before.
  expect([record.data?.availableBalance, button.value.type]).toEqual(['46.5', 'INSUFFICIENT'])
})
