import { replaceMediaCalls } from '@/kit/media/replacement'
import { TENANT_ID } from '@/tamsel/config'
import { isReviewModeOff } from '@/tamsel/config/mall-review'
import { getInstallId } from '@/tamsel/platform/device'
import { mayHaveBridge } from '@/tamsel/platform/native-host/bridge'
import { applyHostConfig, buildHostRuntimeConfig } from '@/tamsel/platform/native-host/config'
import {
  activeApiSubscribers,
  getActiveApiBase,
  getActiveWebsocketUrl,
  runtimeConfigSubscribers,
} from '@/tamsel/platform/runtime-config'

async function configureHostFromRuntime() {
  if (!isReviewModeOff()) return
  const config = buildHostRuntimeConfig(getInstallId(), getActiveApiBase(), getActiveWebsocketUrl(), TENANT_ID)
  const answer = config && (await applyHostConfig(config))
  if (answer?.ok === false) console.error('[Native Host Config]', answer)
}

/** Tells the host which backend to talk to: now, and again whenever the line changes. */
export function keepHostConfigured() {
  void configureHostFromRuntime()
  activeApiSubscribers.add(configureHostFromRuntime)
  runtimeConfigSubscribers.add(configureHostFromRuntime)
}

/** On an Android host the kit's media calls go to the host's own gallery. The code for that loads at the first call. */
export function installNativeMedia() {
  if (!mayHaveBridge()) return
  replaceMediaCalls(own =>
    import('@/tamsel/platform/native-media-api').then(
      ({ nativeMediaCalls }) => nativeMediaCalls(own),
      error => {
        console.warn('[NativeMedia] 无法接管', error)
        return own
      },
    ),
  )
}
