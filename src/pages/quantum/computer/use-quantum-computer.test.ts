import { afterEach, expect, test, vi } from 'vitest'
import type { Ref } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { getStorage, setStorage } from '@/kit/storage'
import { mallReviewMode } from '@/tamsel/config/mall-review'
import { useUserStore } from '@/tamsel/stores/user'
import { useQuantumComputer } from './use-quantum-computer'
import { useQuantumDialog } from './use-quantum-dialog'

vi.mock('@/tamsel/config/mall-review', async original => ({
  ...(await original<object>()),
  mallReviewMode: (await import('vue')).ref(false),
}))

const underReview = mallReviewMode as Ref<boolean>
const backend = useStandIn()
const SNAPSHOT = '/energy/quantum/snapshot'
const RULES = '/energy/quantum/rules'
const BURN = '/energy/quantum/burn'
const PENDING_KEY = 'quantum:pending:10001'
const UNCONFIRMED = '操作结果待确认，请重试原操作'
const TEN = { amount: '10' }

afterEach(() => {
  underReview.value = false
  vi.restoreAllMocks()
  vi.useRealTimers()
})

async function signIn(memberId: number) {
  await backend.signIn(memberId)
  await useUserStore().getInfo()
}

async function openPage() {
  await signIn(10001)
  const { result, ...page } = inPage(() => {
    const computer = useQuantumComputer()
    return { ...computer, ...useQuantumDialog(computer) }
  })
  await backend.settled()
  return { ...result, ...page }
}

test.each([
  [{ code: 400, msg: '数量不对' }, false, '数量不对'],
  [{ code: -1 }, false, UNCONFIRMED],
  [{ code: 1_000_000_000, msg: '状态已变化' }, false, '状态已变化'],
  [{ code: 500, msg: '系统异常' }, true, '系统异常'],
  [{ code: 999_999_999 }, true, UNCONFIRMED],
  [{ code: null }, true, UNCONFIRMED],
])('after the answer %j the action is kept: %s', async (answer, isKept, message) => {
  const { execute, needsRetry, error } = await openPage()
  await backend.fail(BURN, { answer, times: 3 })
  expect(await execute('burn', TEN)).toBe(false)
  expect([needsRetry.value, !!getStorage(PENDING_KEY), error.value]).toEqual([isKept, isKept, message])
})

test('an action without an answer blocks all others, and its retry is carried out once', async () => {
  const { execute, snapshot, error, blocked } = await openPage()
  await backend.fail(BURN, { drop: true, times: 3 })
  await execute('burn', TEN)
  expect([error.value, snapshot.value?.batteryBalance]).toEqual([UNCONFIRMED, '1276.5'])

  await execute('burn', { amount: '5' })
  expect(error.value).toBe('上一笔操作结果待确认，请先重试原操作')

  expect(await execute()).toBe(true)
  expect([backend.toast(), error.value, blocked.value]).toEqual(['操作成功', '', false])
  expect(snapshot.value?.batteryBalance).toBe('1276.5')
})

test('an action that is refused as one under way, after a lost answer, keeps its number', async () => {
  const { execute, needsRetry, error } = await openPage()
  await backend.fail(BURN, { drop: true })
  await backend.fail(BURN, { answer: { code: 1_030_005_001, msg: '处理中' }, times: 2 })
  await execute('burn', TEN)
  expect([needsRetry.value, error.value, await execute()]).toEqual([true, '处理中', true])
  expect(new Set((await backend.calls(BURN)).map(({ body }) => JSON.stringify(body))).size).toBe(1)
})

test('what cannot be stored is not sent', async () => {
  const { execute, error, blocked } = await openPage()
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  await execute('burn', TEN)
  expect([error.value, blocked.value, await backend.calls(BURN)]).toEqual([
    '无法保存操作凭证，请检查设备存储',
    false,
    [],
  ])
})

test('a stored action of an unknown kind blocks nothing; automatic mode switches without a toast', async () => {
  setStorage(PENDING_KEY, { requestNo: 'q-1', write: { kind: 'toString', data: { requestNo: 'q-1' } } })
  const { execute } = await openPage()
  expect([await execute('auto', { enabled: true, expectedRevision: 1 }), backend.toast()]).toEqual([true, undefined])
})

test("an answer that arrives under another member is dropped, and the action waits for its sender's return", async () => {
  const { execute, snapshot, blocked, needsRetry } = await openPage()
  await backend.fail(BURN, { delayMs: 400 })
  const burning = execute('burn', TEN)
  await signIn(10002)
  expect(await burning).toBe(false)
  await backend.settled()
  expect([snapshot.value?.permanentLevel, blocked.value, backend.toast()]).toEqual([1, false, undefined])

  await signIn(10001)
  expect(needsRetry.value).toBe(true)
})

test('under review the computer is forgotten, and nothing is asked or sent', async () => {
  const { execute, refresh, snapshot, rules } = await openPage()
  underReview.value = true
  await refresh()
  await execute('burn', TEN)
  expect([snapshot.value, rules.value, await backend.calls(BURN)]).toEqual([undefined, [], []])
  expect(await backend.calls(SNAPSHOT)).toHaveLength(1)
})

test('a failed load keeps what is shown, and failed rules come with the next snapshot', async () => {
  await backend.fail(RULES, { answer: { code: 500 } })
  const { refresh, snapshot, rules, error } = await openPage()
  expect([snapshot.value?.enabled, error.value]).toEqual([true, '等级规则加载失败'])
  await refresh()
  await backend.settled()
  expect([rules.value.length, error.value]).toEqual([13, ''])

  await backend.fail(SNAPSHOT, { answer: { code: 1_030_005_000 } })
  await refresh()
  expect([snapshot.value?.enabled, error.value]).toEqual([true, '加载失败，请重试'])
})

test.each([
  [SNAPSHOT, { enabled: true, effectiveState: null }],
  [RULES, { list: [{ level: 1 }] }],
])('when %s answers %j the page offers to load again', async (path, data) => {
  await backend.fail(path, { answer: { code: 0, data } })
  const { rules, error } = await openPage()
  expect([rules.value, error.value]).toEqual([[], expect.stringMatching(/./)])
})

test("the clock is the server's, and the page asks every five seconds only while it shows", async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await backend.stepTime(300_000)
  const { now, cover } = await openPage()
  expect(now.value - Date.now()).toBeCloseTo(300_000, -4)

  async function loadsAfter(ms: number) {
    await vi.advanceTimersByTimeAsync(ms)
    await backend.settled()
    return (await backend.calls(SNAPSHOT)).length
  }
  expect([await loadsAfter(4900), await loadsAfter(100), await loadsAfter(5000)]).toEqual([1, 2, 3])
  cover()
  expect([await loadsAfter(60_000), (await backend.calls(RULES)).length]).toEqual([3, 1])
})

test('a dialog sends what it showed when it opened, but checks a burn against the newest balance', async () => {
  const page = await openPage()
  page.openQuantumDialog('start')
  await backend.control('quantum', { temporaryLevel: 9 })
  await page.refresh()
  await page.confirmQuantumDialog()
  expect([page.error.value, page.dialog.value]).toEqual(['量子计算机状态已变化，请确认后重试', undefined])

  page.openQuantumDialog('burn')
  page.burnAmount.value = '100'
  await backend.control('assets', { batteries: '99.99' })
  await page.refresh()
  await page.confirmQuantumDialog()
  expect([page.dialogError.value, await backend.calls(BURN)]).toEqual(['电池余额不足', []])
})

test('while an action is being sent only hiding closes its dialog, and its answer is still heard', async () => {
  const page = await openPage()
  page.openQuantumDialog('upgrade')
  const confirming = page.confirmQuantumDialog()
  page.closeQuantumDialog()
  expect(page.dialog.value).toBeDefined()
  page.cover()
  expect(page.dialog.value).toBeUndefined()
  await confirming
  expect(page.snapshot.value?.permanentLevel).toBe(7)
})
