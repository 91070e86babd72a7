/*
 * Checks tasks, boosts and fee discounts against a clock that the tests move themselves. The first
 * two tests go through the client's API and read the results from snapshots and the ledger; the
 * last calls the fee functions directly on a world of its own.
 */
import { beforeEach, expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import * as quantum from '@/tamsel/api/energy/quantum'
import { randomText } from '@/tamsel/helper/id'
import { memberNamed } from '../../core/accounts'
import { World } from '../../core/world'
import { computerOf } from './computer'
import { dailyQuotaOf, feeDiscountOf, spendFeeDiscount } from './fees'

const MINUTE = 60_000
const AT_LEVEL_SIX = { expectedStateCode: 'L6', expectedBatteryAmount: '120', expectedDurationMs: 30 * MINUTE }

const backend = useStandIn()
const numbered = <Body>(body: Body) => ({ ...body, requestNo: randomText(10) })
const snapshot = () => granted(quantum.snapshot())

beforeEach(() => backend.signIn())

test('automatic mode catches up with a stepped clock, until the batteries are spent', async () => {
  await backend.control('assets', { batteries: 400, compute: 0 })
  await granted(quantum.auto(numbered({ enabled: true, expectedRevision: 1 })))
  await granted(quantum.start(numbered(AT_LEVEL_SIX)))
  await backend.stepTime(30 * MINUTE)
  // Exactly at `dueAt` the task no longer runs, but its three seconds of settling have not passed:
  // 400 - 120 = 280.
  expect(await snapshot()).toMatchObject({ batteryBalance: '280', currentTask: { status: 'SETTLING' } })

  // Two more tasks start by themselves, from 280 to 160 to 40, which is too little for another.
  // Three tasks at 12 compute make 36.
  await backend.stepTime(300 * MINUTE)
  expect(await snapshot()).toMatchObject({ batteryBalance: '40', currentTask: null })
  expect(await backend.control('ledger', { asset: 'compute' })).toMatchObject({ available: '36' })
})

// By the start, 400 minutes in, the batch of 50 has passed its six hours. The 10 is used up and 2
// come from the 25.5.
test('a boost spends the earliest batch that is still valid, and its task is credited once', async () => {
  await backend.control('assets', { compute: 0 })
  for (const [amount, laterMinutes] of [
    ['50', 200],
    ['10', 100],
    ['25.5', 100],
  ] as const) {
    await granted(quantum.burn(numbered({ amount })))
    await backend.stepTime(laterMinutes * MINUTE)
  }
  await granted(quantum.start(numbered(AT_LEVEL_SIX)))
  const { id: taskId = 0, dueAt } = (await snapshot()).currentTask ?? {}
  await granted(quantum.boost(numbered({ taskId, requestedMs: 12 * MINUTE })))
  expect(await snapshot()).toMatchObject({
    currentTask: { dueAt: Number(dueAt) - 12 * MINUTE },
    boostBatches: [{ remainingMs: 23.5 * MINUTE }],
  })

  // Long enough for both timers, the original and the boosted one, to have fired.
  await backend.stepTime(60 * MINUTE)
  expect(await backend.control('ledger', { asset: 'compute' })).toMatchObject({ available: '12' })
})

test("a fee discount takes the day's quota, then that of the games, and no more", () => {
  const world = new World()
  const member = memberNamed(world)
  expect(feeDiscountOf(world, memberNamed(world, 10002), 10).toFixed()).toBe('0')
  // At 15 % the third fee would earn 15, but only 6 is left of 28.5 in both quotas together.
  expect([100, 50, 100, 100].map(fee => spendFeeDiscount(world, member, fee, 1).toFixed())).toEqual([
    '15',
    '7.5',
    '6',
    '0',
  ])
  // The fourth transfer got no discount and so left no record.
  expect(computerOf(world, member).events.filter(({ detail }) => detail.transferOrderId === 1)).toHaveLength(3)

  // The next day refills the level's quota, but not that of the games.
  world.stepTime(24 * 60 * MINUTE)
  expect([dailyQuotaOf(world, member).remaining.toFixed(), computerOf(world, member).gameQuota]).toEqual(['20', '0'])
})
