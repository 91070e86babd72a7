import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { randomText } from '@/tamsel/helper/id'
import { isSettled, request } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { useOnlyOnce } from './use-only-once'

const backend = useStandIn()
const PATH = '/trade/cart/add'

const add = (count: number, requestNo: string) =>
  request({ url: PATH, method: 'POST', data: { skuId: 100101, count, requestNo } })
const adding = (storageKey?: (memberId: unknown) => string) =>
  useOnlyOnce(add, { newNumber: () => randomText(12), storageKey, isFinal: isSettled })

/** The numbers that went out, each by the order of its first use: [0, 0, 1]. */
async function numbersSent() {
  const sent = (await backend.calls(PATH)).map(({ body }) => (body as { requestNo: string }).requestNo)
  // For the numbers a, a, b the set is [a, b], which gives [0, 0, 1].
  return sent.map(number => [...new Set(sent)].indexOf(number))
}

async function signIn(memberId: number) {
  await backend.signIn(memberId)
  await useUserStore().getInfo()
}

test('the number outlives a lost answer, and ends with a final answer or a change', async () => {
  await signIn(10001)
  const { send } = adding()
  // The lost answer is not final, so the second send repeats number 0 and then ends it. The third
  // takes number 1 and loses its answer too, but the changed write after it needs a number of its
  // own.
  await backend.fail(PATH, { drop: true })
  await send(1)
  await send(1)
  await backend.fail(PATH, { drop: true })
  await send(1)
  await send(2)
  expect(await numbersSent()).toEqual([0, 0, 1, 2])
})

test('a late answer does not end the number of the write after it', async () => {
  await signIn(10001)
  const { send } = adding()
  await backend.fail(PATH, { delayMs: 50 })
  await backend.fail(PATH, { drop: true })
  // Number 0 is still out when the write of 2 takes number 1. Its late answer may close number 0
  // alone, or the retry below would go out as 2.
  const late = send(1)
  await send(2)
  await late
  await send(2)
  expect(await numbersSent()).toEqual([0, 1, 1])
})

test('a stored number outlives a restart, and is neither used nor ended by another member', async () => {
  // Each call makes a new `useOnlyOnce`, which can know an open number from the storage alone.
  const afterRestart = () => adding(memberId => `adding:${memberId}`)
  await signIn(10001)
  await backend.fail(PATH, { drop: true })
  await afterRestart().send(1)
  await signIn(10005)
  await afterRestart().send(1)
  await signIn(10001)
  // The other member's finished write has left this one open under its own key.
  expect(afterRestart().pending()?.write).toBe(1)
  await afterRestart().send(1)
  expect([await numbersSent(), afterRestart().pending()]).toEqual([[0, 1, 0], undefined])
})
