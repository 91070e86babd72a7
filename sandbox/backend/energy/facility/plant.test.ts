import { expect, test } from 'vitest'
import { amountOf } from '../../assets/book'
import { memberNamed } from '../../core/accounts'
import { World } from '../../core/world'
import { activeOf, build, ruleOf, summaryOf } from './plant'

const DAY = 24 * 3_600_000

test('a centre yields daily until it is spent', () => {
  const world = new World()
  const member = memberNamed(world, 10003)
  const rule = ruleOf('SMALL_COMPUTE_CENTER')
  const afterDays = (days: number) => {
    world.stepTime(days * DAY)
    world.catchUp()
    return amountOf(world, member, 'compute').toFixed()
  }

  build(world, member, rule)
  expect(afterDays(2)).toBe('3.84')
  expect(summaryOf(world, member)).toEqual({ todayOutput: '1.92', totalOutput: '3.84' })

  expect(afterDays(200)).toBe('115.2')
  expect(activeOf(world, member, rule)).toEqual([])
  expect(summaryOf(world, member)).toEqual({ todayOutput: '0', totalOutput: '115.2' })
})
