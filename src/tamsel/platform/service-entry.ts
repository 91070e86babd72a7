// The service grids are typed in by operators. Only well-formed entries with a safe target get through here.

import { BUILT_VERSION, getAppInfo, getDeviceInfo } from '@/kit/device'
import { ENTRY_PLATFORM, type EntryConfigQuery, type EntryScene } from '@/tamsel/api/app/entry'
import { isRecord } from '@/tamsel/helper/record'
import { clipText } from '@/tamsel/helper/text'
import { UPDATE_APP_KEY } from '@/tamsel/platform/update/manifest-file'
import { parseModuleTarget } from '@/tamsel/router/module-target'
import { type PlatformKind, platformKind } from './name'
import { webviewCommunicationPath } from './webview-entry'

export const ENTRY_CODE_PATTERN = /^[A-Z][A-Z0-9_]{0,99}$/
export const INTERNAL_PATH_PATTERN = /^\/(?:pages|subPackages)\/[\w./-]+(?:\?[\w=&%.-]*)?$/
export const HTTPS_URL_PATTERN = /^https:\/\/[A-Za-z0-9.-]+(?::\d+)?(?:\/\S*)?$/
export const HEX_COLOR_PATTERN = /^#[0-9A-Fa-f]{6}$/

const DEFAULT_SCENE = 'FUN_GAME_PAGE'

export interface ServiceEntry {
  entryCode: string
  title: string
  subtitle: string
  badgeText: string
  /** An https address, or empty. */
  imageUrl: string
  /** "#rrggbb", or empty. */
  backgroundColor: string
  loginRequired: boolean
  sort: number
  /** A page path, an https address or "module:<id>"; empty for a disabled entry. */
  path: string
  disabled: boolean
  /** The web page talks to the app. Such an entry also names the scene it is opened from. */
  bridgeEnabled?: boolean
  sceneCode?: string
}

type Action = Pick<ServiceEntry, 'path' | 'disabled' | 'bridgeEnabled' | 'sceneCode'>

interface VersionSources {
  runtimeVersionCode?: unknown
  appBaseInfo?: { appVersionCode?: unknown }
  systemInfo?: { appVersionCode?: unknown }
  compiledVersionCode?: unknown
}

/** The first source that knows a version code; 0 when none does. */
export const resolveVersionCode = ({
  runtimeVersionCode,
  appBaseInfo,
  systemInfo,
  compiledVersionCode,
}: VersionSources) =>
  [runtimeVersionCode, appBaseInfo?.appVersionCode, systemInfo?.appVersionCode, compiledVersionCode]
    .map(Number)
    .find(code => Number.isSafeInteger(code) && code > 0) ?? 0

/** This phone, as the backend chooses entries for it. */
export const thisPhone = () => ({
  kind: platformKind(),
  os: getDeviceInfo().osName,
  versionCode: resolveVersionCode({ appBaseInfo: getAppInfo(), compiledVersionCode: BUILT_VERSION.code }),
})

/** Nothing for a version code that is no whole number from 0 up. */
export function buildEntryConfigQuery(
  phone: { kind: PlatformKind; os: string; versionCode: number | string },
  sceneCode: EntryScene = DEFAULT_SCENE,
): EntryConfigQuery | undefined {
  const versionCode = Number(phone.versionCode)
  if (!Number.isSafeInteger(versionCode) || versionCode < 0) return undefined
  const app = phone.os.toLowerCase() === 'ios' ? ENTRY_PLATFORM.IOS : ENTRY_PLATFORM.ANDROID
  const platform = { app, mini: ENTRY_PLATFORM.MINI_PROGRAM, h5: ENTRY_PLATFORM.WEB }[phone.kind]
  return { appKey: UPDATE_APP_KEY, sceneCode, platform, versionCode }
}

const isInternalPath = (path: string) => !path.includes('..') && INTERNAL_PATH_PATTERN.test(path)
const isHttpsUrl = (url: string) => HTTPS_URL_PATTERN.test(url)
const isModuleTarget = (target: string) => Boolean(parseModuleTarget(target))

function readAction(action: unknown): Action | undefined {
  if (!isRecord(action)) return undefined
  const opening = (path: string, isSafe: (path: string) => boolean, extra?: Partial<Action>) =>
    isSafe(path) ? { path, disabled: false, ...extra } : undefined

  switch (clipText(action.type, 20).toUpperCase()) {
    case 'NONE':
      return { path: '', disabled: true }
    case 'INTERNAL':
      return opening(clipText(action.internalPath, 512), isInternalPath)
    case 'MODULE':
      return opening(`module:${clipText(action.moduleCode, 64)}`, isModuleTarget)
    case 'H5': {
      const bridge = action.bridgeEnabled === true ? { bridgeEnabled: true, sceneCode: DEFAULT_SCENE } : {}
      return opening(clipText(action.h5Url, 1024), isHttpsUrl, bridge)
    }
  }
}

/** One entry without its place in the order; nothing when it is malformed. */
export function readEntry(config: Record<string, unknown>): Omit<ServiceEntry, 'sort'> | undefined {
  const entryCode = clipText(config.entryCode, 100)
  const title = clipText(config.title, 100)
  const imageUrl = clipText(config.imageUrl, 1024)
  const color = clipText(config.backgroundColor, 7)
  const action = readAction(config.action)
  if (!ENTRY_CODE_PATTERN.test(entryCode) || !title || !action || (imageUrl && !isHttpsUrl(imageUrl))) return undefined
  return {
    entryCode,
    title,
    imageUrl,
    subtitle: clipText(config.subtitle, 500),
    badgeText: clipText(config.badgeText, 50),
    backgroundColor: HEX_COLOR_PATTERN.test(color) ? color : '',
    loginRequired: config.loginRequired === true,
    ...action,
  }
}

function readSortKey(sort: unknown) {
  const key = typeof sort === 'string' && sort.trim() ? Number(sort) : sort
  return typeof key === 'number' && Number.isFinite(key) ? key : undefined
}

/** The usable entries of an answer, the first of each code: those with a sort key in its order, then the others. */
export function normalizeEntryConfigs(configs: unknown): ServiceEntry[] {
  if (!Array.isArray(configs)) return []
  const codes = new Set<string>()
  const sorted: ServiceEntry[] = []
  const unsorted: ServiceEntry[] = []
  for (const [position, config] of configs.entries()) {
    const entry = isRecord(config) ? readEntry(config) : undefined
    if (!entry || codes.has(entry.entryCode)) continue
    codes.add(entry.entryCode)
    const sort = readSortKey(config.sort)
    if (sort === undefined) unsorted.push({ ...entry, sort: position })
    else sorted.push({ ...entry, sort })
  }
  return [...sorted.sort((a, b) => a.sort - b.sort), ...unsorted]
}

/** What to hand to the router's `go`; empty when the entry cannot be opened. */
export function entryTarget(entry: Partial<ServiceEntry>) {
  const path = clipText(entry.path, 1024)
  if (entry.disabled || ![isInternalPath, isHttpsUrl, isModuleTarget].some(isSafe => isSafe(path))) return ''
  return webviewCommunicationPath(entry) ?? path
}

export const entryNeedsSession = ({ loginRequired, bridgeEnabled }: Partial<ServiceEntry>) =>
  loginRequired === true || bridgeEnabled === true
