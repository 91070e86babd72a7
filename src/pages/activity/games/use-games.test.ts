import { expect, test } from 'vitest'
import { ref } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { HERO } from './entries'
import { useGames } from './use-games'

const OPEN = 'webview.openCommunicating'
const ENTRIES = '/app/entry-configs'

const backend = useStandIn()
const phone = useSimulatedPhone()

async function openGames() {
  const active = ref(true)
  const { result, close } = inPage(() => useGames(() => active.value))
  await backend.settled()
  return { ...result, active, close }
}

test('after a failed load a tap says so and loads again', async () => {
  await backend.fail(ENTRIES, { status: 500 })
  const { openGameEntry, entryAt } = await openGames()
  await openGameEntry(HERO)
  expect(backend.toast()).toBe('游戏配置加载失败，请稍后重试')
  // The first tap starts the reload without waiting for it, so this one arrives while the load is
  // busy.
  await openGameEntry(HERO)
  expect(backend.toast()).toBe('游戏配置加载中')
  await expect.poll(() => entryAt(HERO)?.title).toBe('机甲入侵保卫战')
})

// Without an entry the text uses the place's own name; a disabled entry uses its title, unless it
// has a badge text, which wins.
test.each([
  [[], '机甲入侵保卫战暂未开放'],
  [[{ entryCode: HERO.entryCode, title: '机甲', action: { type: 'NONE' } }], '机甲开发中'],
  [[{ entryCode: HERO.entryCode, title: '机甲', badgeText: '维护中', action: { type: 'NONE' } }], '维护中'],
])('a game that cannot be played says why, case %#', async (data, text) => {
  await backend.fail(ENTRIES, { answer: { code: 0, data } })
  await (await openGames()).openGameEntry(HERO)
  expect(backend.toast()).toBe(text)
})

// A cancellation stays silent even though it carries a message.
test.each([
  [{ ok: false, code: 'CANCELLED', message: '已取消' }, undefined],
  [{ ok: false, code: 'GAME_CLOSED', message: '游戏维护中' }, '游戏维护中'],
])('the host answers %j', async (answer, text) => {
  await backend.signIn()
  phone.script(OPEN, { answer })
  const { openGameEntry, isOpening } = await openGames()
  await openGameEntry(HERO)
  expect([isOpening.value, backend.toast()]).toEqual([false, text])
})

test('an opening outlives a second tap and a hidden page, and ends at the host when the page closes', async () => {
  await backend.signIn()
  phone.script(OPEN, { silent: true })
  const { openGameEntry, isOpening, progress, active, close } = await openGames()
  // Not awaited, because the scripted host stays silent and the opening remains pending.
  void openGameEntry(HERO)
  await expect.poll(() => phone.calls(OPEN)).toHaveLength(1)
  await openGameEntry(HERO)
  active.value = false
  // By creeping alone the bar passes this mark after ten steps, at 8 + 10 × 2 = 28; an attempt may
  // lift it sooner.
  await expect.poll(() => progress.value).toBeGreaterThan(26)
  expect([isOpening.value, phone.calls(OPEN).length, phone.calls('webview.cancelOpen')]).toEqual([true, 1, []])

  // Closing disposes the scope, which runs cancel while beganAt is still set.
  close()
  await expect.poll(() => phone.calls('webview.cancelOpen')).toHaveLength(1)
})
