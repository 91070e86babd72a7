/*
 * Reloads the game entries whenever the panel becomes active and decides what a tap on a place
 * does. openGameEntry first deals with a busy or failed load, then finds the entry by its code and
 * hands it to enter, which either opens it through the host or routes to its target.
 */
import { watch } from 'vue'
import { useLoad } from '@/tamsel/composables/use-load'
import { toast } from '@/tamsel/helper/toast'
import { platformName } from '@/tamsel/platform/name'
import { entryNeedsSession, type ServiceEntry } from '@/tamsel/platform/service-entry'
import { openEntry } from '@/tamsel/router'
import { showAuthModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { fetchGameEntries, type GamePlace, gameTarget } from './entries'
import { useGameOpening } from './use-game-opening'

export function useGames(isActive: () => boolean) {
  const user = useUserStore()
  const games = useLoad(fetchGameEntries, { on: 'demand' })
  const { openBridgeGame, ...opening } = useGameOpening()

  const entryAt = (place: GamePlace) => games.data?.entries.find(({ entryCode }) => entryCode === place.entryCode)

  async function enter(entry: ServiceEntry) {
    // Checked before the session, so nobody is asked to sign in for a game that is closed.
    if (entry.disabled) return toast(entry.badgeText || `${entry.title}开发中`)
    if (entryNeedsSession(entry) && !user.isLogin)
      return showAuthModal(platformName() === 'alipayMiniProgram' ? 'accountLogin' : 'smsLogin')
    if (entry.bridgeEnabled) return openBridgeGame(entry)
    const target = gameTarget(entry)
    if (target) openEntry(target)
  }

  async function openGameEntry(place: GamePlace) {
    if (games.isBusy) return toast('游戏配置加载中')
    // A failed fetch still resolves, so the failure has to be read from the data.
    if (games.data?.hasFailed) {
      toast('游戏配置加载失败，请稍后重试')
      return void games.reload()
    }
    const entry = entryAt(place)
    return entry ? enter(entry) : toast(`${place.name}暂未开放`)
  }

  // Hiding the panel triggers nothing here, which leaves a pending opening running.
  watch(isActive, active => active && games.reload(), { immediate: true })

  return { entryAt, openGameEntry, ...opening }
}
