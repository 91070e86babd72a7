import { expect, onTestFinished, test, vi } from 'vitest'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import type { UpdateItem } from '@/tamsel/platform/update/items'
import { runUpdates } from '@/tamsel/platform/update/run'
import { setUpdateCenterState } from '@/tamsel/platform/update/state'

vi.mock('@/tamsel/platform/update/run')

const openPage = await loadPages(useStandIn(), '/pages/update/index')

test('a mandatory main package is fetched soon after the line is back, but not again and again', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  onTestFinished(() => void vi.useRealTimers())
  const main = { packageKey: 'main', packageName: '主程序资源', mandatory: true, errorMessage: '更新失败，请重试' }
  async function failAt(progress: number) {
    setUpdateCenterState({ items: [{ ...main, status: 'failed', progress } as UpdateItem] })
    return true
  }
  async function triesIn(minutes: number) {
    vi.mocked(runUpdates).mockClear()
    await vi.advanceTimersByTimeAsync(minutes * 60_000)
    return vi.mocked(runUpdates).mock.calls.length
  }

  await failAt(0)
  const { tap } = await openPage('/pages/update/index')
  vi.mocked(runUpdates).mockImplementation(() => failAt(0))
  expect(await triesIn(1), 'without a connection').toBe(20)

  vi.mocked(runUpdates).mockImplementation(() => failAt(99))
  expect(await triesIn(10), 'with a package that is refused').toBeLessThan(7)
  expect(await triesIn(4), 'however often it was').toBeGreaterThan(0)

  vi.mocked(runUpdates).mockClear()
  await tap('单独重试')
  expect(runUpdates, 'when asked').toHaveBeenCalledOnce()
})
