import type { CollectorLevel } from '@/tamsel/api/energy/collector'
import { textOf } from '@/tamsel/helper/text'

const COLLECTOR_PICTURE_BASE = '/static/mall-assets-v20260908/collection/20260908/'

export interface CollectorTheme {
  /** From 1 to 3; 0 for a level that the app does not know. */
  rank: number
  key: 'blue' | 'purple' | 'gold'
  name: string
}

/** The first that fits holds. */
const KNOWN_LEVELS: { words: RegExp; theme: CollectorTheme }[] = [
  { words: /TOP|顶级/, theme: { rank: 3, key: 'gold', name: '顶级收藏家' } },
  { words: /HIGH|高级/, theme: { rank: 2, key: 'purple', name: '高级收藏家' } },
  { words: /NORMAL|普通/, theme: { rank: 1, key: 'blue', name: '普通收藏家' } },
]

/** The colour of a level's name and figures. */
export const COLLECTOR_ACCENTS = { blue: '#A9D0FF', purple: '#DCC4FF', gold: '#FFD166' }

export function resolveCollectorTheme(record: Pick<CollectorLevel, 'levelCode' | 'levelName'>): CollectorTheme {
  const code = textOf(record.levelCode)
    .replace(/[\s_-]/g, '')
    .toUpperCase()
  const name = textOf(record.levelName)
  const number = code.replace(/^(LEVEL|LV|L)/, '')
  const known = KNOWN_LEVELS.find(({ words, theme }) => number === String(theme.rank) || words.test(code + name))
  return known?.theme ?? { rank: 0, key: 'blue', name: name || '收藏家' }
}

export const collectorPicture = (name: string) => `${COLLECTOR_PICTURE_BASE}${name}.png`
