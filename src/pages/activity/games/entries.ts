// The panel fixes which entries it shows and where. What each of them does is the backend's to say.
import { withGameCapsule } from '@/biz/storefront/game-capsule'
import { getEntryConfigs } from '@/tamsel/api/app/entry'
import { mallReviewMode } from '@/tamsel/config/mall-review'
import {
  buildEntryConfigQuery,
  entryTarget,
  normalizeEntryConfigs,
  type ServiceEntry,
  thisPhone,
} from '@/tamsel/platform/service-entry'
import { dataOf } from '@/tamsel/request'

export interface GamePlace {
  entryCode: string
  /** What it is called while the backend has no such entry. */
  name: string
  picture?: string
  /** What screen readers say, whatever the entry is. */
  label?: string
}

export const HERO: GamePlace = {
  entryCode: 'MECHA_DEFENSE',
  name: '机甲入侵保卫战',
  picture: '/pages/activity/static/fun-game/mecha-defense-hero-v2.webp',
}

export const GAME_CARDS: GamePlace[] = [
  {
    entryCode: 'COMPUTE_DECRYPTION',
    name: '超算解密',
    picture: '/pages/activity/static/fun-game/compute-decryption-v2.webp',
  },
  {
    entryCode: 'ROBOT_DOG_RACING',
    name: '算力魔方',
    picture: '/pages/activity/static/fun-game/compute-cube-v2.webp',
    label: '算力魔方',
  },
  { entryCode: 'MECHA_BATTLE', name: 'Mirrit吃鸡', picture: '/pages/activity/static/fun-game/mirrit-battle-v2.webp' },
]

export const DAILY_TASK: GamePlace = { entryCode: 'DAILY_TASK', name: '每日任务' }

/** Never rejects: after a failure no earlier entry may be opened, so that is a result like any other. */
export async function fetchGameEntries() {
  const query = !mallReviewMode.value && buildEntryConfigQuery(thisPhone())
  const configs = query ? await dataOf(getEntryConfigs(query)) : []
  const hasFailed = !Array.isArray(configs)
  if (hasFailed) console.warn('[FunGame] 加载Tav玩游戏配置失败')
  return { entries: normalizeEntryConfigs(configs), hasFailed }
}

export function spokenLabel(place: GamePlace, entry: ServiceEntry | undefined) {
  if (place.label) return place.label
  if (!entry) return `${place.name}，暂未开放`
  return entry.disabled ? `${entry.title}，敬请期待` : `进入${entry.title}`
}

/** For the router; empty when the entry leads nowhere. */
export function gameTarget(entry: ServiceEntry) {
  const target = entryTarget(entry)
  return target.startsWith('module:') ? target : withGameCapsule(target)
}
