import { beforeEach, expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { setStorage } from '@/kit/storage'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { createInboundOrder, getInboundOrderPage } from '@/tamsel/api/energy/store-manager'
import { SILENT } from '@/tamsel/api/options'
import { isSuccess, unwrap } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { sendOnce } from './send-once'

const ORDER = '/energy/store-manager/inbound-order/create'
const ORDERS = '/energy/store-manager/inbound-order/page'

const backend = useStandIn()

async function listOrders() {
  const page = await unwrap(getInboundOrderPage({ pageNo: 1, pageSize: 100 }, SILENT))
  return page.list.filter(({ quantity }) => quantity === 7).map(({ id }) => id)
}

/** Keeps nothing in memory, so every call is like one after a restart. */
const orderSeven = () =>
  sendOnce(
    persistentKey('restock:7'),
    requestNo => createInboundOrder({ requestNo, specVersionId: 7101, quantity: 7 }),
    listOrders,
  )

/** Orders, and answers the question that comes up, if any. */
async function order(wantsAnother = true) {
  const sending = orderSeven()
  await backend.settled()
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

beforeEach(() => signIn(10001))

const READABLE = {}
const UNREADABLE = { status: 500 }
const LOOK_FAILS = [READABLE, UNREADABLE]

test.each([
  ['was answered', {}, [], { isDone: true, wasAsked: false, numbers: [0, 1] }],
  ['was refused', { answer: { code: 1 } }, [], { isDone: false, wasAsked: false, numbers: [0, 0] }],
  ['was done unanswered', { drop: true }, [], { isDone: true, wasAsked: false, numbers: [0, 1] }],
  [
    'was done, answered 500',
    { drop: true, answer: { code: 500 } },
    [],
    { isDone: true, wasAsked: false, numbers: [0, 1] },
  ],
  ['never arrived', { status: 0 }, [], { isDone: false, wasAsked: false, numbers: [0, 0] }],
  ['was done unseen', { drop: true }, LOOK_FAILS, { isDone: false, wasAsked: true, numbers: [0, 1] }],
  ['never arrived, unseen', { status: 0 }, LOOK_FAILS, { isDone: false, wasAsked: false, numbers: [0, 0] }],
  ['has no before', { drop: true }, [UNREADABLE], { isDone: false, wasAsked: false, numbers: [0, 0] }],
])('a second order when the first one %s', async (_, fault, lists, { isDone, wasAsked, numbers }) => {
  await backend.fail(ORDER, fault)
  for (const list of lists) await backend.fail(ORDERS, list)
  expect(await order()).toEqual({ isDone, wasAsked: false })
  expect(await order()).toEqual({ isDone: true, wasAsked })
  expect(await numbersSent()).toEqual(numbers)
})

test('whoever wants no second one is not asked again', async () => {
  await backend.fail(ORDER, { drop: true })
  for (const list of [READABLE, UNREADABLE]) await backend.fail(ORDERS, list)
  await order()
  expect([await order(false), await listOrders()]).toEqual([{ isDone: false, wasAsked: true }, [expect.anything()]])
  expect([await order(), await numbersSent()]).toEqual([{ isDone: true, wasAsked: false }, [0, 1]])
})

test('a lost write waits for its own member', async () => {
  await backend.fail(ORDER, { status: 0 })
  await order()
  await signIn(10005)
  await order()
  await signIn(10001)
  await order()
  expect(await numbersSent()).toEqual([0, 1, 0])
})

test('nothing is sent for whoever signs in meanwhile, and nothing said to them', async () => {
  await backend.fail(ORDERS, { delayMs: 100 })
  const sending = orderSeven()
  await signIn(10005)
  expect([await sending, await backend.calls(ORDER)]).toEqual([undefined, []])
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
