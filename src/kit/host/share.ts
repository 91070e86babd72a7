import { KitError } from '../error'
import { hostObject } from '.'

export interface SharedWebPage {
  href: string
  title: string
  summary: string
  imageUrl: string
}

export interface ShareRequest extends SharedWebPage {
  provider: 'wechat'
  scene: 'WXSceneSession'
  type: 'webPage'
}

export type ShareAnswer = { ok: true } | { ok: false; reason: string }

/** `window.VoltaraShare`: the share SDK that the host carries. */
export interface HostShare {
  share(request: ShareRequest, answer: (result: ShareAnswer) => void): void
}

async function shareThroughBrowser({ href, title, summary }: SharedWebPage) {
  if (!navigator.share) throw new KitError('share', 'no share SDK')
  try {
    await navigator.share({ url: href, title, text: summary })
  } catch (cause) {
    const isCancelled = cause instanceof DOMException && cause.name === 'AbortError'
    throw new KitError('share', isCancelled ? 'cancel' : 'not allowed', { cause })
  }
}

/** Sends a web page as a card. A plain browser opens the system's share sheet, where it has one. */
export async function shareToWechatChat(page: SharedWebPage) {
  const sdk = hostObject<HostShare>('VoltaraShare')
  if (!sdk) return shareThroughBrowser(page)
  const request: ShareRequest = { provider: 'wechat', scene: 'WXSceneSession', type: 'webPage', ...page }
  const answer = await new Promise<ShareAnswer>(resolve => sdk.share(request, resolve))
  if (!answer.ok) throw new KitError('share', answer.reason)
}
