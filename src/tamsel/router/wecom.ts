import { openUrl } from '@/kit/device'
import { WECOM_SERVICE_PREFIX } from '@/tamsel/config'
import { isApp } from '@/tamsel/platform/name'

/** An operator without such chats leaves the prefix empty, and every text begins with that. */
export const isWecomServiceLink = (text: string) => WECOM_SERVICE_PREFIX !== '' && text.startsWith(WECOM_SERVICE_PREFIX)

/** Opens a customer-service chat in WeChat, which only the App can start; elsewhere the link's own page. False when the link is none. */
export function openWecomService(link: string, onFail: (error: unknown) => void = () => {}) {
  if (!isWecomServiceLink(link)) return false
  const deepLink = `weixin://biz/ww/kefu/${link}${link.includes('?') ? '&' : '?'}schema=1&refkey=`
  openUrl(isApp() ? deepLink : link).catch(onFail)
  return true
}
