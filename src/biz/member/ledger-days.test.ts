import { expect, onTestFinished, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useLedgerDays } from './ledger-days'

test('a ledger of today turns with the day, also behind another page; a chosen range stays', async () => {
  vi.useFakeTimers({ now: new Date('2026-03-04T23:59:58+08:00') })
  onTestFinished(() => void vi.useRealTimers())
  const listAgain = vi.fn()
  const { result: ledger, cover, uncover } = inPage(() => useLedgerDays(listAgain))

  await vi.advanceTimersByTimeAsync(3000)
  expect([ledger.days.value, listAgain.mock.calls.length]).toEqual([['2026-03-05', '2026-03-05'], 1])

  cover()
  vi.setSystemTime(new Date('2026-03-07T08:00+08:00'))
  uncover()
  expect(Object.values(ledger.query.value)).toEqual(['2026-03-07 00:00:00', '2026-03-07 23:59:59'])

  await nextTick()
  ledger.days.value = ['2026-03-01', '2026-03-07']
  vi.setSystemTime(new Date('2026-03-08T00:00+08:00'))
  await vi.advanceTimersByTimeAsync(1000)
  expect([ledger.today.value, ledger.days.value[1]]).toEqual(['2026-03-08', '2026-03-07'])
  expect(listAgain).toHaveBeenCalledTimes(2)
})
