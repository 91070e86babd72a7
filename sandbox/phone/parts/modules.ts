// Screens that the host opens over the app: native modules and web pages that talk to it.
import type { NativeSession } from '@/tamsel/platform/native-host/session'
import type { NativeWebEntry } from '@/tamsel/platform/webview-entry'
import { handleEvents } from '../host'
import { recall } from '../memory'
import { presentSheet } from '../sheet'

function openScreen(title: string) {
  const session = recall<NativeSession | null>('session', null)
  if (!recall('hostConfig', null)) return { ok: false, code: 'HOST_NOT_CONFIGURED', message: '宿主尚未配置' }
  const text = session?.token ? `已登录 ${session.userInfo.nickname ?? ''}` : '未登录'
  void presentSheet({ title, text, choices: { '返回 Voltara': true } })
  return { ok: true }
}

handleEvents({
  'module.open': ({ moduleId }: { moduleId: string }) => openScreen(`原生模块 ${moduleId}`),
  'webview.openCommunicating': ({ entryCode }: NativeWebEntry) => openScreen(`网页 ${entryCode}`),
  'webview.cancelOpen': () => ({ ok: true }),
  'webview.setDrawer': ({ pageId, active }: { pageId: string; active: boolean }) => ({
    ok: true,
    pageId,
    type: active ? 'ready' : 'closed',
  }),
})
