import { expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { takeTime } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { hideToast } from '@/kit/messages'
import { messages } from '@/kit/messages/state'
import { sleep } from '@/tamsel/helper/async'
import * as router from '@/tamsel/router'
import { useUserStore } from '@/tamsel/stores/user'
import { useTransfer } from './use-transfer'

const TRANSFER = '/energy/asset/compute-transfer'
const backend = useStandIn()

const sent = async () => (await backend.calls(TRANSFER)).map(call => call.body as { amount: string })
const held = async (memberId: number) =>
  (await backend.control<{ available: string }>('ledger', { memberId, asset: 'compute' })).available

/** Answers the question that a submission ends in. */
async function submitAndAnswer(form: ReturnType<typeof useTransfer>, wantsAnother: boolean) {
  const submission = form.submit()
  const question = await vi.waitUntil(() => messages.questions[0], { timeout: 5000 })
  if (question.kind === 'modal' && wantsAnother) question.confirm('')
  else question.dismiss()
  await submission
}

/** Member 10002 has 1000 compute and no discount. What it costs has been seen, unless `isSeen` is off. */
async function draft(amount: string, { from = 10002, to = '10003', isSeen = true } = {}) {
  await backend.control('assets', { memberId: 10002, compute: 1000 })
  await backend.signIn(from)
  await useUserStore().getInfo()
  const { result: form, ...page } = inPage(useTransfer)
  form.receiver.keyword = to
  await form.receiver.verify()
  await backend.settled()
  form.typeAmount(amount)
  if (isSeen) {
    await form.submit()
    takeTime()
  }
  return { form, ...page }
}

test('only what stood on screen is sent, and a tap after the success sends nothing', async () => {
  const { form } = await draft('5000', { isSeen: false })
  for (const _ of ['the first half of a double tap', 'the second']) await form.submit()
  expect([form.amount.value, form.quote.value?.totalDebitAmount, await sent()]).toEqual(['952', '999.6', []])

  takeTime()
  const dearer = { totalDebitAmount: '1000', receivedAmount: '952' }
  await backend.fail(`${TRANSFER}/quote`, { answer: { code: 0, data: dearer } })
  await form.submit()
  expect([backend.toast(), await sent()]).toEqual(['传输 952，合计支出 1,000，请核对后再次确认', []])

  for (const _ of ['the former price again', 'sent']) {
    takeTime()
    await form.submit()
  }
  expect(backend.toast()).toBe('传输成功')
  await backend.control('assets', { memberId: 10002, compute: 1000 })
  await form.submit()
  expect(await sent()).toMatchObject([{ amount: '952' }])
  expect(await held(10003)).toBe('952')
})

test('whoever has gone elsewhere after the success is not sent back, and returns to a blank form', async () => {
  const back = vi.spyOn(router, 'back')
  const { form, cover, uncover } = await draft('10')
  await form.submit()
  cover()
  await sleep(900)
  uncover()
  expect(back).not.toHaveBeenCalled()
  expect([form.amount.value, form.isClosed.value]).toEqual(['', false])
})

test('a transfer whose answer is lost is found in the ledger, and the next one is a new one', async () => {
  const { form, cover, uncover } = await draft('200')
  for (const sum of ['200', '400']) {
    await backend.fail(TRANSFER, { drop: true })
    await form.submit()
    expect([backend.toast(), await held(10003)]).toEqual(['传输成功', sum])
    cover()
    uncover()
    form.typeAmount('200')
    await form.submit()
    takeTime()
  }
})

test('without a word of it the retry is the same transfer, quoted anew, although the maximum has shrunk', async () => {
  const { form } = await draft('800')
  await backend.fail(TRANSFER, { drop: true, times: 3 })
  await form.submit()
  form.refreshSoon()
  await sleep(400)
  expect([form.amount.value, form.quote.value?.totalDebitAmount]).toEqual(['800', '840'])

  await submitAndAnswer(form, false)
  const [first, ...retries] = await sent()
  expect(retries).toEqual([first, first, first])
  expect([await held(10002), await held(10003)]).toEqual(['160', '800'])
})

test('a retry that costs more by now is shown before it is sent', async () => {
  const { form } = await draft('200')
  await backend.fail(TRANSFER, { status: 0, times: 3 })
  await form.submit()
  await backend.fail(`${TRANSFER}/quote`, { answer: { code: 0, data: { totalDebitAmount: '300' } } })
  await form.submit()
  expect(backend.toast()).toBe('传输 200，合计支出 300，请核对后再次确认')
  expect(await sent()).toHaveLength(3)
})

test('a larger transfer to the same member is not taken for a smaller one that never arrived', async () => {
  const { form, cover, uncover } = await draft('200')
  await backend.fail(TRANSFER, { status: 0, times: 3 })
  await form.submit()
  form.typeAmount('250')
  await form.submit()
  takeTime()
  await form.submit()
  cover()
  uncover()
  form.typeAmount('200')
  await form.submit()
  takeTime()
  await form.submit()
  expect([backend.toast(), await held(10003)]).toEqual(['传输成功', '450'])
})

test('another one after a lost transfer that went through costs what its own quote has shown', async () => {
  const { form } = await draft('200')
  await backend.fail(TRANSFER, { drop: true, times: 3 })
  await form.submit()
  await submitAndAnswer(form, true)
  expect([backend.toast(), form.quote.value?.availableAfter]).toEqual(['传输成功', '580'])
  expect([await held(10002), await held(10003)]).toEqual(['580', '400'])
})

test.each(['receiver', 'amount'])('a reopened page repeats the unanswered transfer, %s first', async first => {
  const { form: before } = await draft('800')
  await backend.fail(TRANSFER, { drop: true, times: 3 })
  await before.submit()

  const form = inPage(useTransfer).result
  form.receiver.keyword = '10003'
  if (first === 'receiver') await form.receiver.verify()
  form.typeAmount('800')
  form.refreshSoon()
  await sleep(400)
  await backend.settled()
  if (first === 'amount') await form.receiver.verify()
  expect([form.amount.value, form.isUnanswered.value]).toEqual(['800', true])

  await vi.waitUntil(() => form.quote.value)
  await submitAndAnswer(form, false)
  const [lost, ...retries] = await sent()
  expect(retries).toEqual([lost, lost, lost])
  expect([await held(10002), await held(10003)]).toEqual(['160', '800'])
})

test('a refused transfer is no retry: it is fitted to the maximum again', async () => {
  const { form } = await draft('800')
  await backend.fail(TRANSFER, { answer: { code: 1_020_002_009 } })
  await form.submit()
  await backend.control('assets', { memberId: 10002, compute: 105 })
  await form.submit()
  takeTime()
  await form.submit()
  expect(await sent()).toMatchObject([{ amount: '800' }, { amount: '100' }])
})

test("the next member gets a blank form, and hears nothing of the first one's late success", async () => {
  const { form } = await draft('200')
  await backend.fail(TRANSFER, { delayMs: 1000 })
  const submission = form.submit()
  await vi.waitFor(async () => expect(await sent()).toHaveLength(1), { interval: 5, timeout: 5000 })
  await backend.signIn(10001)
  await useUserStore().getInfo()
  await submission
  expect(backend.toast()).not.toBe('传输成功')
  expect([form.receiver.keyword, form.amount.value, form.isClosed.value]).toEqual(['', '', false])
})

test('the blur that closing the field causes does not end the submission', async () => {
  const { form } = await draft('200')
  await backend.fail(`${TRANSFER}/quote`, { delayMs: 500 })
  form.refreshSoon()
  const submission = form.submit()
  form.refreshSoon()
  await submission
  expect(await held(10002)).toBe('790')
})

test('the sum that was agreed to stays on screen while it is checked and sent', async () => {
  const { form } = await draft('200')
  const sums = new Set<unknown>()
  watch(form.quote, quote => sums.add(quote?.totalDebitAmount), { flush: 'sync' })
  await form.submit()
  expect([[...sums], await held(10002)]).toEqual([['210'], '790'])
})

test('a pause while typing brings the cost, without a mask over the page or a toast for a failure', async () => {
  const { form } = await draft('200', { isSeen: false })
  const masks: number[] = []
  const stop = watch(
    () => messages.loading.count,
    count => masks.push(count),
    { flush: 'sync' },
  )
  await backend.fail(`${TRANSFER}/max-amount`, { status: 500 })
  await sleep(800)
  await backend.settled()
  form.typeAmount('300')
  await vi.waitUntil(() => form.quote.value, { timeout: 2000 })
  stop()
  expect([form.quote.value?.totalDebitAmount, backend.toast(), masks]).toEqual(['315', undefined, []])
})

test('an amount above the maximum is lowered when it is done, not under the fingers', async () => {
  const { form } = await draft('2000', { isSeen: false })
  await sleep(800)
  await backend.settled()
  expect([form.amount.value, form.quote.value]).toEqual(['2000', undefined])
  form.refreshSoon()
  await vi.waitUntil(() => form.quote.value)
  expect(form.amount.value).toBe('952')
})

test.each(['max-amount', 'quote'])('a %s for an amount that has been typed over is dropped', async operation => {
  const { form } = await draft('5000')
  await backend.fail(`${TRANSFER}/${operation}`, { delayMs: 200 })
  const refresh = form.takeAll()
  await sleep(100)
  form.typeAmount('7')
  await refresh
  expect([form.amount.value, form.quote.value]).toEqual(['7', undefined])
})

test.each([
  ['max-amount', {}, '最大可转数量返回异常'],
  ['quote', { balanceSufficient: false }, '可用算力不足'],
])('when %s answers %j nothing is sent: %s', async (operation, data, complaint) => {
  const { form } = await draft('200')
  await backend.fail(`${TRANSFER}/${operation}`, { answer: { code: 0, data } })
  await form.submit()
  expect([backend.toast(), await sent()]).toEqual([complaint, []])
})

test('whoever cannot send even one unit is told so each time, not asked for an amount', async () => {
  const { form } = await draft('1', { isSeen: false })
  await backend.control('assets', { memberId: 10002, compute: 1.04 })
  for (const tap of [form.submit, form.submit, form.takeAll]) {
    hideToast()
    await tap()
    expect([backend.toast(), form.quote.value]).toEqual(['可用算力不足', undefined])
  }
})

test('nobody sends to themselves', async () => {
  const { form } = await draft('200', { to: '10002' })
  await form.submit()
  expect([backend.toast(), await held(10002)]).toEqual(['不能向自己传输算力', '1000'])
})

test('the quantum discount lessens the fee, and a collector who receives gets a subsidy', async () => {
  const before = Number(await held(20079))
  const { form } = await draft('200', { from: 10001, to: '20079' })
  await form.submit()
  expect(form.quote.value).toMatchObject({ feeAmount: '8.5', availableAfter: await held(10001) })
  expect(await held(20079)).toBe(String(+(before + 202).toFixed(2)))
})

test('a point that was typed stays while what it costs is looked up, or the next digit would join the whole part', async () => {
  const { form } = await draft('12.', { isSeen: false })
  await vi.waitUntil(() => form.quote.value, { timeout: 5000 })
  expect(form.amount.value).toBe('12.')
})
