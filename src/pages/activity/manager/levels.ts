// The backend counts levels from 1, the top. Screens count a manager's subordinates from 1, so they say one less.
import type { GrantableLevel, ManagerAuthorization, StoreManagerAccount } from '@/tamsel/api/energy/store-manager'
import { firstPresent, textOf } from '@/tamsel/helper/text'

export type SubLevel = 2 | 3

export const TOP_LEVEL = 1
const SUB_LEVELS: SubLevel[] = [2, 3]
const LEVEL_NAMES = { 2: ['2级店长', '二级店长'], 3: ['3级店长', '三级店长'] }

/** "L2" → 2; 0 without a digit. */
const levelNumber = (code: unknown) => Number(textOf(code).match(/\d+/)?.[0] ?? 0)

export const levelOf = ({ levelCode, level }: Partial<StoreManagerAccount>) =>
  levelNumber(firstPresent(levelCode, level))

export const subLevelsOf = (level: number) => (level < TOP_LEVEL ? [] : SUB_LEVELS.filter(lower => lower > level))

/** 2 → "1级店长" */
export const subLevelName = (level: SubLevel) => `${level - 1}级店长`

export const grantableLevelIdOf = (level: SubLevel, grantable: GrantableLevel[]) =>
  grantable.find(
    ({ levelCode, targetLevelCode, levelName }) =>
      levelNumber(levelCode ?? targetLevelCode) === level || LEVEL_NAMES[level].includes(textOf(levelName)),
  )?.targetLevelId

export const isAcceptedOn = (level: SubLevel, entry: ManagerAuthorization) =>
  entry.status === 'ACCEPTED' && levelNumber(entry.targetLevelCode ?? entry.levelCode ?? entry.targetLevel) === level
