/*
 * Switches an opened history component to another tab and checks the one query that the events
 * endpoint then received.
 */
import { expect, test } from 'vitest'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import QuantumHistory from './quantum-history.vue'

const backend = useStandIn()

test('another tab begins with its newest record, not below the last row of the one before', async () => {
  await backend.signIn()
  const { tap } = drawn(QuantumHistory, { owner: '10001' })
  await backend.settled()
  await tap('加速记录')
  await backend.settled()
  const asked = await backend.calls('/energy/quantum/history/events')
  // The whole query is compared, so a `beforeId` carried over from the first tab would fail here.
  expect(asked.map(({ query }) => query)).toEqual([{ limit: '20', category: 'BURN' }])
})
