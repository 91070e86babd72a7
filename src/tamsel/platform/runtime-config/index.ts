// Which backend addresses the app talks to. The operator can move them through the update manifest, without a release.
import { getStorage, offerStorage } from '@/kit/storage'
import {
  apiBaseOverride,
  DEFAULT_API_BASE,
  DEFAULT_H5_BASE,
  DEFAULT_WEBSOCKET_URL,
  WEBSOCKET_PATH,
  websocketOverride,
} from '@/tamsel/config'
import { singleFlight } from '@/tamsel/helper/async'
import { fetchUpdateManifest, isOwnManifest } from '../update/manifest-file'
import { firstHealthyApiBase, isApiBaseHealthy } from './candidates'
import {
  DEFAULT_CONNECT_TIMEOUT_MS,
  parseDomainUrl,
  type RuntimeDomainConfig,
  validateRuntimeDomainConfig,
} from './validate'

export { nextApiBaseCandidate } from './candidates'

interface Line {
  config?: RuntimeDomainConfig
  apiBase: string
  websocketUrl: string
}

const STORAGE_KEY = 'mrw_runtime_line_v1'

let line: Line = { apiBase: '', websocketUrl: '' }

export const activeApiSubscribers = new Set<(apiBase: string) => void>()
export const runtimeConfigSubscribers = new Set<(config: RuntimeDomainConfig) => void>()

function notify<Value>(subscribers: Set<(value: Value) => void>, value: Value, failure: string) {
  for (const subscriber of subscribers) {
    try {
      subscriber(value)
    } catch (error) {
      console.error(`[Runtime Config] ${failure}`, error)
    }
  }
}

function changeLine(change: Partial<Line>) {
  line = { ...line, ...change }
  offerStorage(STORAGE_KEY, line)
}

/** Goes on with the line that was verified last. One that no longer validates is forgotten. */
export function restoreStoredLine() {
  try {
    const stored = getStorage<Line>(STORAGE_KEY)
    line = stored
      ? { ...stored, config: validateRuntimeDomainConfig(stored.config) }
      : { apiBase: '', websocketUrl: '' }
  } catch {
    line = { apiBase: '', websocketUrl: '' }
  }
}

const candidatesOf = (override: string, configured: string[] = [], builtIn = '') =>
  override ? [override] : [...new Set([...configured, builtIn])].filter(Boolean)
const connectTimeoutMs = () => line.config?.connectTimeoutMs ?? DEFAULT_CONNECT_TIMEOUT_MS

export const apiBaseCandidates = () => candidatesOf(apiBaseOverride, line.config?.apiBaseUrls, DEFAULT_API_BASE)
export const websocketCandidates = () =>
  candidatesOf(websocketOverride, line.config?.websocketUrls, DEFAULT_WEBSOCKET_URL)
export const getH5BaseUrl = () => line.config?.h5BaseUrl || DEFAULT_H5_BASE

export function setActiveApiBase(apiBase: string) {
  if (apiBase && apiBase !== line.apiBase) {
    changeLine({ apiBase })
    notify(activeApiSubscribers, apiBase, 'active API 订阅回调失败')
  }
  return line.apiBase
}

export const getActiveApiBase = () =>
  apiBaseCandidates().includes(line.apiBase) ? line.apiBase : setActiveApiBase(apiBaseOverride || DEFAULT_API_BASE)

/** Without a configured address the socket lies on the API's host; the base's own path does not carry over. */
export function getActiveWebsocketUrl() {
  const candidates = websocketCandidates()
  const configured = candidates.includes(line.websocketUrl) ? line.websocketUrl : candidates[0]
  if (configured) return configured
  const { protocol, host } = parseDomainUrl(getActiveApiBase(), 'API 域名')
  return `${protocol === 'https:' ? 'wss:' : 'ws:'}//${host}${WEBSOCKET_PATH}`
}

const probe = (base: string) => isApiBaseHealthy(base, connectTimeoutMs())

export const probeApiBases = singleFlight(async () => {
  const tried = apiBaseCandidates()
  const known = await firstHealthyApiBase(tried, line.apiBase, probe)
  // While those kept silent, the operator may have named others.
  const untried = apiBaseCandidates().filter(base => !tried.includes(base))
  const healthy = known ?? (await firstHealthyApiBase(untried, line.apiBase, probe))
  return healthy ? setActiveApiBase(healthy) : getActiveApiBase()
})

/** Whether a base is silent while another answers. The other is the active one then. */
export async function hasFallenSilent(base: string) {
  const [isHealthy, active] = await Promise.all([probe(base), probeApiBases()])
  return !isHealthy && active !== base
}

function applyConfig(config: RuntimeDomainConfig) {
  const { websocketUrls } = config
  changeLine({
    config,
    websocketUrl: websocketUrls.includes(line.websocketUrl) ? line.websocketUrl : (websocketUrls[0] ?? ''),
  })
  notify(runtimeConfigSubscribers, config, '配置订阅回调失败')
}

/** Rejects, and changes nothing, when the manifest cannot be fetched or its domains don't validate. */
export async function refreshRuntimeDomains() {
  const manifest = await fetchUpdateManifest({ timeout: connectTimeoutMs(), cacheMaxAgeMs: 0 })
  if (!isOwnManifest(manifest)) throw new Error('COS 运行时配置身份不匹配')
  if (manifest.runtimeConfig) applyConfig(validateRuntimeDomainConfig(manifest.runtimeConfig))
  await probeApiBases()
  return line.config
}
