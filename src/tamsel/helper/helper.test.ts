import { afterEach, describe, expect, test, vi } from 'vitest'
import { effectScope, ref } from 'vue'
import type { Answer, PageResult } from '@/tamsel/request'
import { timeFormat } from './date'
import { sameId } from './id'
import { fenToYuan } from './money'
import { useAction } from './use-action'
import { useCountdown } from './use-countdown'
import { usePagedList } from './use-paged-list'

afterEach(() => vi.useRealTimers())

test.each([
  [1990, '19.90'],
  [5, '0.05'],
  [-105, '-1.05'],
  ['900719925474099', '9007199254740.99'],
  [undefined, '0.00'],
])('%s fen are %s yuan', (fen, yuan) => expect(fenToYuan(fen)).toBe(yuan))

test('a time may come as a date, a text, milliseconds or seconds', () => {
  const date = new Date(2026, 2, 4, 15, 6, 7)
  const texts = [date, '2026-03-04 15:06:07', +date, String(+date / 1000)].map(time =>
    timeFormat(time, 'yyyy.mm.dd hh:MM:ss'),
  )
  expect(new Set(texts)).toEqual(new Set(['2026.03.04 15:06:07']))
  expect([null, 'soon'].map(time => timeFormat(time))).toEqual(['', ''])
})

test('ids are the same across number and text, but never when missing', () => {
  expect([sameId(7, '7'), sameId(undefined, undefined), sameId('', '')]).toEqual([true, false, false])
})

test('an action ignores taps while it is open, opens again after a failure, and stays closed once final', async () => {
  const send = vi.fn<() => Promise<boolean>>().mockRejectedValueOnce('lost').mockResolvedValue(true)
  const { run, busy } = useAction(send, { isFinal: isPlaced => isPlaced })
  await Promise.allSettled([run(), run()])
  expect([send.mock.calls.length, busy.value]).toEqual([1, false])
  await run()
  await run()
  expect([send.mock.calls.length, busy.value]).toEqual([2, true])
})

test('a countdown follows the clock, ends once, and stops with its owner', () => {
  vi.useFakeTimers()
  const scope = effectScope()
  const deadline = ref<number>()
  const onEnd = vi.fn()
  const countdown = scope.run(() => useCountdown(deadline, onEnd))
  expect(countdown?.isOver.value).toBe(false)

  deadline.value = Date.now() + 3_661_500
  expect(countdown?.remaining.value).toMatchObject({ hours: 1, minutes: 1, seconds: 2 })
  vi.setSystemTime(Date.now() + 3_660_000)
  vi.advanceTimersByTime(5000)
  expect([countdown?.isOver.value, onEnd.mock.calls.length]).toEqual([true, 1])

  deadline.value = Date.now() + 9000
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})

describe('a paged list', () => {
  type Row = { id: number }

  function listOver(ids: number[]) {
    const backend = { ids, failures: 0, asked: [] as number[] }
    const list = usePagedList(
      async ({ pageNo, pageSize }): Promise<Answer<PageResult<Row>>> => {
        backend.asked.push(pageNo)
        if (backend.failures-- > 0) return false
        const page = backend.ids.slice((pageNo - 1) * pageSize, pageNo * pageSize)
        return { code: 0, msg: '', data: { list: page.map(id => ({ id })), total: backend.ids.length } }
      },
      { pageSize: 2 },
    )
    return { backend, list, state: () => `${list.items.value.map(row => row.id).join('')} ${list.status.value}` }
  }

  test('folds loads, asks a failed page again and stops at the end', async () => {
    const { backend, list, state } = listOver([1, 2, 3])
    await Promise.all([list.reload(), list.loadMore()])
    expect(state()).toBe('12 more')
    backend.failures = 1
    await list.loadMore()
    expect(state()).toBe('12 failed')
    await list.loadMore()
    await list.loadMore()
    expect([state(), backend.asked]).toEqual(['123 noMore', [1, 2, 2]])
  })

  test('drops the answer of a load that a reload has overtaken', async () => {
    const { backend, list, state } = listOver([1, 2, 3])
    await list.reload()
    const late = list.loadMore()
    backend.ids = []
    await Promise.all([list.reload(), late])
    expect(state()).toBe(' empty')
  })

  test('skips nothing after a deletion', async () => {
    const { backend, list, state } = listOver([1, 2, 3, 4, 5, 6, 7])
    await list.reload()
    await list.loadMore()
    backend.ids = [2, 3, 4, 5, 6, 7]
    await list.remove(1)
    await list.loadMore()
    expect(state()).toBe('234567 noMore')
  })

  test('skips nothing after an item has left only the backend', async () => {
    const { backend, list, state } = listOver([1, 2, 3, 4, 5])
    await list.reload()
    backend.ids = [2, 3, 4, 5]
    await list.catchUp()
    await list.loadMore()
    expect(state()).toBe('12345 noMore')
  })
})
