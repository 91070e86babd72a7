/*
 * Follows a cash-out from the typed amount to the frozen balance, with a simulated backend
 * deciding how each request ends. The rules are tested alone through useForm. The rest mounts
 * useCashOut for a chosen member and submits under refused, lost or crashed answers. What matters
 * most is that one intention files one request: after an unclear outcome the member is led to the
 * records instead of being invited to try again. Amounts are typed in yuan and sent in fen, so
 * '20' becomes 2000.
 */
import { expect, test, vi } from 'vitest'
import { inPage, loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { useForm } from '@/tamsel/composables/use-form'
import * as router from '@/tamsel/router'
import { useUserStore } from '@/tamsel/stores/user'
import { cashOutRequest, cashOutRules } from './cash-out'
import { useCashOut } from './use-cash-out'

const backend = useStandIn()
const openPage = await loadPages(backend, '/pages/user/wallet/withdraw')
const CREATE = '/trade/brokerage-withdraw/create'
const INFO = '/member/user/withdraw-info'
const PAYEE = { name: '林知夏', accountNo: 'lin@mail.example' }

async function openCashOut(memberId?: number) {
  await backend.signIn(memberId)
  const opened = inPage(useCashOut)
  await backend.settled()
  return { ...opened, ...opened.result }
}

// 5.5 yuan are 550 fen and no whole yuan, and 4 yuan are 400 fen, below the least 500. An unknown
// balance counts as zero. With the payee missing as well, the complaint about the amount comes
// first.
test.each<readonly [{ amount: string; name?: string; accountNo?: string }, number | undefined, unknown]>([
  ...['4', '5.5', 'abc', '', '-5'].map(amount => [{ amount }, 9900, '提现金额必须是5元以上的整数'] as const),
  [{ amount: '5' }, 499, '可提现余额不足'],
  [{ amount: '5', accountNo: '' }, undefined, '可提现余额不足'],
  [{ amount: '5', accountNo: '' }, 500, '请完整填写支付宝提现信息'],
  [
    { amount: ' 5.0 ', name: ' ' },
    500,
    { source: 2, type: 6, price: 500, packageId: null, userAccount: PAYEE.accountNo, userName: ' ' },
  ],
])('%o with a balance of %s gives %o', (typed, balance, outcome) => {
  const { form, validate } = useForm(
    () => ({ ...PAYEE, packageId: null, ...typed }),
    cashOutRules(() => balance),
  )
  expect(validate() ? cashOutRequest(form) : backend.toast()).toEqual(outcome)
})

test('a package fills in its amount, also over that of another', async () => {
  const { form, selectWithdrawPackage } = await openCashOut()
  selectWithdrawPackage({ id: 3, amount: 100 })
  selectWithdrawPackage({ id: 2, amount: 50 })
  // The second package replaces the amount although the field was already filled by the first.
  expect(form.amount).toBe('50')
})

test('files one cash-out for two taps, and says so even when the reload fails', async () => {
  const { form, info, selectWithdrawPackage, submitWithdraw } = await openCashOut()
  selectWithdrawPackage({ id: 2, amount: 50 })
  Object.assign(form, PAYEE, { amount: '20' })
  // Planted after the page has loaded, so it is the reload following the cash-out that fails.
  await backend.fail(INFO, { status: 0, times: 9 })

  // Both taps come before the first has finished, and the second must not start a request of its
  // own.
  await Promise.all([submitWithdraw(), submitWithdraw()])

  // The package stays attached although 20 was typed over its 50: the price follows the typed
  // amount.
  expect(await backend.calls(CREATE)).toMatchObject([{ body: { price: 2000, packageId: 2 } }])
  expect(backend.toast()).toBe('提现申请已提交')
  // The failed reload leaves the former balance standing. A successful one would show 2000 less.
  expect(info.data?.balance).toBe(128640)
})

test('a refused cash-out is not called filed, and can be sent again', async () => {
  const { form, submitWithdraw } = await openCashOut()
  Object.assign(form, PAYEE, { amount: '20' })
  await backend.fail(CREATE, { answer: { code: 1_011_000_001, msg: '今日提现次数已用完' } })
  await submitWithdraw()
  // A refusal ends the submission before the form is changed, so the same amount can be sent
  // again.
  expect([backend.toast(), form.amount]).toEqual(['今日提现次数已用完', '20'])
  await submitWithdraw()
  expect(backend.toast()).toBe('提现申请已提交')
})

test.each([
  ['is lost', { drop: true }],
  ['is a crash', { answer: { code: 500, msg: '系统异常' } }],
])('a cash-out whose answer %s leads to the records, and a second tap files nothing', async (_, fault) => {
  const { form, records, submitWithdraw } = await openCashOut()
  Object.assign(form, PAYEE, { amount: '20' })
  await backend.fail(CREATE, fault)
  await backend.fail('/trade/brokerage-withdraw/page', { status: 500 })
  // Not awaited, because the submission stays open until the question below is dismissed.
  void submitWithdraw()
  await backend.settled()
  // Neither success nor failure is toasted, as the outcome is unknown.
  expect([backend.toast(), messages.questions]).toMatchObject([undefined, [{ options: { title: '未收到提现结果' } }]])

  messages.questions[0]?.dismiss()
  await backend.settled()
  await submitWithdraw()
  // Leading to the records has emptied the amount, so the second tap fails validation and sends
  // nothing.
  expect(await backend.calls(CREATE)).toHaveLength(1)
  expect(records.status).toBe('failed')
})

test('whoever has left the page before the answer was lost is led to the records too', async () => {
  // Navigation is replaced by a spy, which records the target without leaving the page.
  const go = vi.spyOn(router, 'go').mockImplementation(() => {})
  const { form, page, cover, submitWithdraw } = await openCashOut()
  Object.assign(form, PAYEE, { amount: '20' })
  await backend.fail(CREATE, { drop: true })
  const submission = submitWithdraw()
  // Covering the page means it is no longer on top, so the records are reached by navigating to
  // its path with the view in the query.
  cover()
  await vi.waitFor(() => expect(messages.questions).toHaveLength(1))
  messages.questions[0]?.dismiss()
  await submission
  expect([form.amount, go.mock.calls]).toEqual(['', [[page.path, { view: 'records' }]]])
})

test('the next member does not inherit the payee of the one before', async () => {
  const { form } = await openCashOut(10005)
  useUserStore().logout()
  await backend.signIn(10001)
  await backend.settled()
  // Signing out empties the form. Otherwise the payee filled in for member 10005 would still be
  // there.
  expect(form).toMatchObject({ name: '', accountNo: '' })
})

test('the payee on file is filled in once: what was cleared or typed since outlasts a return', async () => {
  const { form, cover, uncover } = await openCashOut(10005)
  expect(form.name).toBe('许多多')
  // One field is cleared and one retyped, because filling in again would show in the empty one.
  Object.assign(form, { name: '', accountNo: 'other@mail.example' })
  cover()
  uncover()
  await backend.settled()
  expect(form).toMatchObject({ name: '', accountNo: 'other@mail.example' })
})

test('a member who has cashed out everything sees on return what has become of it', async () => {
  const { info, cover, uncover } = await openCashOut(10003)
  cover()
  // Planted while the page is covered, so the new balance can only come from the read on return.
  await backend.fail(INFO, { answer: { code: 0, data: { balance: 2000 } } })
  uncover()
  await backend.settled()
  expect(info.data?.balance).toBe(2000)
})

// Filing moves 2000 from 128640 into the frozen part and leaves 126640. The states 10 and 11 let
// it go for good, while 20, or 10 and then 21, give it back. In all three rows nothing stays
// frozen.
test.each([
  [[10, 11], '126640'],
  [[20], '128640'],
  [[10, 21], '128640'],
])('a cash-out is frozen until the states %o leave a balance of %s', async (states, available) => {
  const { form, info, records, submitWithdraw } = await openCashOut()
  Object.assign(form, PAYEE, { amount: '20' })
  await submitWithdraw()
  expect(info.data).toMatchObject({ balance: 126640, frozenBalance: 2000 })
  expect(records.data?.[0]).toMatchObject({ price: 2000, status: 0 })

  // The states are applied one after another, since each decision builds on the one before.
  for (const status of states) await backend.control('decideWithdraw', { status })
  expect(await backend.control('ledger', { asset: 'balance' })).toMatchObject({ available, frozen: '0' })
})

test('the records tell what arrives after the fee, not only what was asked for', async () => {
  const { form, submitWithdraw } = await openCashOut()
  Object.assign(form, PAYEE, { amount: '200' })
  await submitWithdraw()
  const { root } = await openPage('/pages/user/wallet/withdraw')
  // The pattern accepts 190.00 to 199.99 as arriving, so it requires a fee without fixing its
  // rate.
  expect(root.querySelector('li')?.textContent).toMatch(/提现 200\.00 元.*审核中.*到账 19\d\.\d\d 元/)
})
