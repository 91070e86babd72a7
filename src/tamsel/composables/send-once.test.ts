import { beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import * as pages from '@/kit/pages'
import { setStorage } from '@/kit/storage'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { createInboundOrder, getInboundOrderPage } from '@/tamsel/api/energy/store-manager'
import { isSuccess, unwrap } from '@/tamsel/request'
import { storeTokens } from '@/tamsel/request/tokens'
import { useUserStore } from '@/tamsel/stores/user'
import { sendOnce } from './send-once'

// The tries follow each other without a pause.
vi.mock(import('@/tamsel/helper/async'), async original => ({ ...(await original()), sleep: async () => {} }))

const ORDER = '/energy/store-manager/inbound-order/create'
const ORDERS = '/energy/store-manager/inbound-order/page'

const backend = useStandIn()

async function listOrders() {
  const page = await unwrap(getInboundOrderPage({ pageNo: 1, pageSize: 100 }))
  return page.list.map(({ id }) => id)
}

/** Keeps nothing in memory, so every call is like one after a restart. */
const orderSeven = () =>
  sendOnce({
    title: '进货 7 张',
    key: persistentKey('restock:7'),
    send: requestNo => createInboundOrder({ requestNo, specVersionId: 7101, quantity: 7 }),
    look: listOrders,
  })

/** Orders, and answers the question that comes up, if any. */
async function order(wantsAnother = true) {
  let isOver = false
  const sending = orderSeven().finally(() => {
    isOver = true
  })
  await vi.waitUntil(() => isOver || messages.questions.length, { timeout: 5000, interval: 5 })
  const [question] = messages.questions
  if (question?.kind === 'modal' && wantsAnother) question.confirm('')
  else question?.dismiss()
  return { isDone: isSuccess(await sending), wasAsked: !!question }
}

/** The numbers that went out, each by the order of its first use: [0, 0, 1]. */
async function numbersSent() {
  const sent = (await backend.calls(ORDER)).map(({ body }) => (body as { requestNo: string }).requestNo)
  return sent.map(number => [...new Set(sent)].indexOf(number))
}

async function signIn(memberId: number) {
  await backend.signIn(memberId)
  await useUserStore().getInfo()
}

let before = 0

beforeEach(async () => {
  await signIn(10001)
  before = (await listOrders()).length
})

const DONE = { isDone: true, wasAsked: false }
const ASKED = { isDone: true, wasAsked: true }
const FAILED = { isDone: false, wasAsked: false }
const [ARRIVED, NEVER_ARRIVED, REFUSED] = [{ drop: true }, { status: 0 }, { answer: { code: 1, msg: '重复请求' } }]

test.each([
  ['was answered', [], [DONE, DONE], [0, 1]],
  ['was refused', [REFUSED], [FAILED, DONE], [0, 0]],
  ['was refused again', [REFUSED, REFUSED], [FAILED, FAILED, DONE], [0, 0, 1]],
  ['lost its answer', [ARRIVED], [DONE, DONE], [0, 0, 1]],
  ['never arrived', [NEVER_ARRIVED], [DONE, DONE], [0, 0, 1]],
  ['met a crash', [{ drop: true, answer: { code: 500 } }], [DONE, DONE], [0, 0, 1]],
  ['was refused while it was under way', [ARRIVED, REFUSED], [DONE, DONE], [0, 0, 0, 1]],
  ['was refused by an HTTP status', [ARRIVED, { status: 409 }], [DONE, DONE], [0, 0, 0, 1]],
  ['was done, and refused when repeated', [ARRIVED, ...Array(3).fill(REFUSED)], [FAILED, ASKED], [0, 0, 0, 0, 1]],
  ['never arrived, and was refused when repeated', [NEVER_ARRIVED, REFUSED, REFUSED], [FAILED, DONE], [0, 0, 0, 0]],
  ['was done in silence', [ARRIVED, ARRIVED, ARRIVED], [FAILED, ASKED], [0, 0, 0, 0, 1]],
  ['was lost three times', Array(3).fill(NEVER_ARRIVED), [FAILED, DONE], [0, 0, 0, 0]],
  ['was done in silence, then refused', [...Array(3).fill(ARRIVED), REFUSED], [FAILED, ASKED], [0, 0, 0, 0, 1]],
])('an order that %s', async (_, faults, outcomes, numbers) => {
  for (const fault of faults) await backend.fail(ORDER, fault)
  for (const outcome of outcomes) expect(await order()).toEqual(outcome)
  expect(await numbersSent()).toEqual(numbers)
})

test.each([
  ['lost its answer', [ARRIVED], undefined],
  ['was refused while it was under way', [ARRIVED, REFUSED], undefined],
  ['never arrived, and was refused when repeated', [NEVER_ARRIVED, REFUSED, REFUSED], '重复请求'],
  ['was lost three times', Array(3).fill(ARRIVED), '网络请求出错'],
])('of an order that %s the member hears the last word alone', async (_, faults, words) => {
  const heard = vi.fn()
  const stop = watch(() => messages.toast?.title, heard, { flush: 'sync' })
  for (const fault of faults) await backend.fail(ORDER, fault)
  await order()
  stop()
  expect(heard.mock.calls.map(([title]) => title)).toEqual(words ? [words] : [])
})

test('while the records cannot be read, the member is asked whether they want more than the one that was done', async () => {
  await backend.fail(ORDER, { ...NEVER_ARRIVED, times: 3 })
  await order()
  await backend.fail(ORDERS, { status: 500 })
  expect([await order(false), (await listOrders()).length]).toEqual([{ isDone: false, wasAsked: true }, before + 1])
})

test('whoever wants no second one is not asked again', async () => {
  await backend.fail(ORDER, { ...ARRIVED, times: 3 })
  await order()
  expect([await order(false), (await listOrders()).length]).toEqual([{ isDone: false, wasAsked: true }, before + 1])
  expect([await order(), (await listOrders()).length]).toEqual([DONE, before + 2])
})

test('an order that is refused as one under way keeps its number, unless another is wanted', async () => {
  for (const fault of [NEVER_ARRIVED, REFUSED, REFUSED, REFUSED]) await backend.fail(ORDER, fault)
  expect([await order(), await order(false)]).toEqual([FAILED, { isDone: false, wasAsked: true }])
  const [first] = await backend.calls(ORDER)
  await createInboundOrder(first?.body as Parameters<typeof createInboundOrder>[0])
  expect([await order(false), (await listOrders()).length]).toEqual([{ isDone: false, wasAsked: true }, before + 1])
})

test('a similar order since is no word of one that never arrived', async () => {
  await backend.fail(ORDER, { ...NEVER_ARRIVED, times: 3 })
  await order()
  await createInboundOrder({ requestNo: 'another phone', specVersionId: 7101, quantity: 7 })
  expect([await order(), (await listOrders()).length]).toEqual([DONE, before + 2])
})

test('the question names its write, and never comes up over another page', async () => {
  await backend.fail(ORDER, { ...ARRIVED, times: 3 })
  await order()
  const top = vi.spyOn(pages, 'currentPage')
  const left = orderSeven()
  top.mockReturnValue({ path: 'another' } as pages.Page)
  expect([await left, messages.questions]).toEqual([null, []])
  const sending = orderSeven()
  await vi.waitUntil(() => messages.questions.length)
  expect(messages.questions).toMatchObject([{ options: { title: '进货 7 张' } }])
  messages.questions[0]?.dismiss()
  expect(await sending).toBe(null)
  top.mockRestore()
})

test('a lost write waits for its own member', async () => {
  await backend.fail(ORDER, { ...NEVER_ARRIVED, times: 3 })
  await order()
  await signIn(10005)
  await order()
  await signIn(10001)
  await order()
  expect(await numbersSent()).toEqual([0, 0, 0, 1, 0])
})

async function signInElsewhere(memberId: number) {
  storeTokens(await backend.openSession(memberId))
  setStorage('member-id', memberId)
}

test.each([
  ['here', signIn],
  ['in another tab', signInElsewhere],
])('nothing is sent for whoever signs in %s meanwhile, and nothing said to them', async (_, signInAnother) => {
  await backend.fail(ORDER, { ...NEVER_ARRIVED, delayMs: 50 })
  const sending = orderSeven()
  await vi.waitUntil(async () => (await backend.calls(ORDER)).length, { interval: 5 })
  await signInAnother(10005)
  expect([await sending, await backend.calls(ORDER), backend.toast()]).toMatchObject([
    undefined,
    { length: 1 },
    undefined,
  ])
})

test('what cannot be stored is not sent, and the member reads why', async () => {
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const outcome = await orderSeven().finally(() => full.mockRestore())
  expect([outcome, backend.toast()]).toEqual([undefined, '无法保存操作凭证，请检查设备存储'])
  expect(await backend.calls(ORDER)).toEqual([])
})

test('a number that an earlier version has stored is taken over', async () => {
  const [write, requestNo, identity] = [null, 'kept', '"restock:7"']
  setStorage('energy:idempotency:restock:7:10001', { write, requestNo, identity })
  await order()
  expect(await backend.calls(ORDER)).toMatchObject([{ body: { requestNo } }])
})
