/*
 * Orders one picture for 12.5 compute and checks both buckets right after the order and again 60
 * seconds later, when the default 20 seconds are long over.
 */
import Big from 'big.js'
import { expect, test } from 'vitest'
import { amountOf } from '../assets/book'
import { memberNamed } from '../core/accounts'
import { World } from '../core/world'
import { orderWork } from './work'

test.each([
  ['海边日落', 'completed', '3667.625'],
  ['违禁海边日落', 'failed', '3680.125'],
])('a picture of "%s" is %s in the end, and leaves its member %s of 3680.125', (prompt, status, left) => {
  const world = new World()
  const member = memberNamed(world, 10001)
  const held = () => (['available', 'frozen'] as const).map(bucket => amountOf(world, member, 'compute', bucket))
  const [, frozenBefore] = held()
  const work = orderWork(world, member, { type: 'image', model: 'image', inputs: { prompt }, price: Big(12.5) })
  // 3680.125 - 12.5 = 3667.625 is left at once. The frozen amount is compared with what was frozen
  // before.
  expect(held().map(String)).toEqual(['3667.625', String(frozenBefore?.plus(12.5))])

  world.stepTime(60_000)
  world.catchUp()
  expect([work.status, ...held().map(String)]).toEqual([status, left, String(frozenBefore)])
})
