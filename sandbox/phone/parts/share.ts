// WeChat's side of a share: the card as a friend would get it.
import { localAddress } from '@/kit/address'
import type { HostShare, ShareAnswer, SharedWebPage } from '@/kit/host/share'
import { provideHostObject } from '../host'
import { answerLater } from '../script'
import { element, presentSheet } from '../sheet'
import { isAppInstalled } from './runtime'

function chatCard({ title, summary, imageUrl }: SharedWebPage) {
  const picture = element('img', 'width: 48px; height: 48px; object-fit: cover')
  Object.assign(picture, { src: localAddress(imageUrl), alt: '' })
  return element(
    'div',
    'display: grid; grid-template-columns: 1fr auto; gap: 6px 12px; padding: 12px; border-radius: 6px; background: #fff; color: #111',
    element('span', 'grid-column: span 2', title),
    element('small', 'color: #666', summary),
    picture,
  )
}

provideHostObject<HostShare>('VoltaraShare', {
  share: (request, reply) =>
    answerLater('share', request, reply, () => {
      if (!isAppInstalled('wechat')) return { ok: false, reason: 'not installed' }
      return presentSheet<ShareAnswer>({
        title: '发送给微信好友',
        text: request.href,
        content: chatCard(request),
        choices: { 发送: { ok: true }, 不发送: { ok: false, reason: 'cancel' } },
      })
    }),
})
