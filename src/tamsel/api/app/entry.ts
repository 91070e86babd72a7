import { SILENT } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

export const ENTRY_PLATFORM = { IOS: 1, ANDROID: 2, MINI_PROGRAM: 3, WEB: 4 } as const

export type EntryScene = 'HOME_GRID' | 'MY_PAGE' | 'FUN_GAME_PAGE'

export interface EntryConfigQuery {
  appKey: string
  sceneCode: EntryScene
  platform: (typeof ENTRY_PLATFORM)[keyof typeof ENTRY_PLATFORM]
  versionCode: number
}

export interface EntryAction {
  /** "NONE", "INTERNAL", "H5" or "MODULE", in any case. */
  type?: string
  internalPath?: string
  h5Url?: string
  bridgeEnabled?: boolean
  moduleCode?: string
}

/** One entry of a service grid as an operator typed it. Nothing shows it before `normalizeEntryConfigs` has checked it. */
export interface EntryConfig {
  entryCode?: string
  title?: string
  subtitle?: string
  badgeText?: string
  imageUrl?: string
  backgroundColor?: string
  loginRequired?: boolean
  sort?: number | string
  action?: EntryAction
}

export const getEntryConfigs = (params: EntryConfigQuery) =>
  request<EntryConfig[]>({ url: '/app/entry-configs', params, custom: { ...SILENT, isToken: false } })

/** @alias */
export const getList = getEntryConfigs
