import { expect, onTestFinished, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getBrokerageUserRankPageByUserCount } from '@/tamsel/api/trade/brokerage'
import { useRanking } from './use-ranking'

const backend = useStandIn()

test('a ranking left open from Sunday to Monday turns to the new week, and stays within it', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: new Date('2026-03-08T23:59+08:00') })
  onTestFinished(() => void vi.useRealTimers())
  await backend.signIn()
  inPage(() => useRanking(getBrokerageUserRankPageByUserCount))
  for (const ms of [60_000, 86_400_000]) {
    await backend.settled()
    vi.advanceTimersByTime(ms)
  }
  await backend.settled()
  const calls = await backend.calls('/trade/brokerage-user/rank-page-by-user-count')
  expect(calls.map(({ query }) => query?.['times[0]'])).toEqual(['2026-03-02 00:00:00', '2026-03-09 00:00:00'])
})
