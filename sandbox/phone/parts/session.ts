import type { HostRuntimeConfig } from '@/tamsel/platform/native-host/config'
import type { NativeSession } from '@/tamsel/platform/native-host/session'
import { handleEvents } from '../host'
import { recall, remember } from '../memory'

function keep(name: string, value: unknown) {
  remember(name, value)
  return { ok: true }
}

handleEvents({
  'host.configure': (config: HostRuntimeConfig) => keep('hostConfig', config),
  'auth.setSession': (session: NativeSession) => keep('session', session),
  'auth.clearSession': () => keep('session', null),
  'auth.getSession': () => ({ ok: true, data: recall('session', null) ?? { state: 'anonymous' } }),
})
