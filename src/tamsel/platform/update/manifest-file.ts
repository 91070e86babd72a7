// The update manifest is a static file on the picture host. It names the packages and carries the runtime domains.
import { httpRequest } from '@/kit/network'
import { IMAGE_HOST } from '@/tamsel/config'
import { singleFlight } from '@/tamsel/helper/async'
import { withQuery } from '@/tamsel/helper/query'
import { isRecord } from '@/tamsel/helper/record'

export const UPDATE_APP_KEY = 'ksv-elec'
export const UPDATE_PLATFORM = 'android'
export const UPDATE_MANIFEST_URL: string =
  import.meta.env.VITE_UPDATE_MANIFEST_URL ??
  `${IMAGE_HOST}/app-updates/${UPDATE_APP_KEY}/${UPDATE_PLATFORM}/manifest-v2.json`
export const autoUpdateEnabled = UPDATE_MANIFEST_URL !== ''

let cached: { manifest: unknown; arrivedAt: number } | undefined

const download = singleFlight(async (timeout: number) => {
  const { statusCode, data } = await httpRequest({
    url: withQuery(UPDATE_MANIFEST_URL, { _: Date.now() }),
    header: { Accept: 'application/json', 'Cache-Control': 'no-cache' },
    timeout,
  })
  if (statusCode !== 200) throw new Error('COS 更新清单读取失败')
  cached = { manifest: typeof data === 'string' ? JSON.parse(data) : data, arrivedAt: Date.now() }
  return cached.manifest
})

/** The manifest as it was received; whoever uses it validates it. */
export async function fetchUpdateManifest({ timeout = 10_000, cacheMaxAgeMs = 60_000 } = {}) {
  if (!autoUpdateEnabled) throw new Error('当前构建环境已禁用自动更新')
  if (cached && cacheMaxAgeMs > 0 && Date.now() - cached.arrivedAt <= cacheMaxAgeMs) return cached.manifest
  return download(timeout)
}

let checked: unknown

/**
 * For an update check that wants the newest. One that no check has gone by yet is new to it: a start, and each return to
 * the foreground, has just read it for the domains.
 */
export async function fetchUncheckedManifest() {
  const recent = await fetchUpdateManifest()
  checked = recent === checked ? await fetchUpdateManifest({ cacheMaxAgeMs: 0 }) : recent
  return checked
}

export const isOwnManifest = (manifest: unknown): manifest is Record<string, unknown> =>
  isRecord(manifest) &&
  Number(manifest.schemaVersion) === 1 &&
  manifest.appKey === UPDATE_APP_KEY &&
  manifest.platform === UPDATE_PLATFORM
