import { openUrl } from '@/kit/device'
import { WECOM_SERVICE_PREFIX } from '@/tamsel/config'

export const isWecomServiceLink = (text: string) => text.startsWith(WECOM_SERVICE_PREFIX)

/** Opens a customer-service chat in WeChat. False when the link is none. */
export function openWecomService(link: string, onFail: (error: unknown) => void = () => {}) {
  if (!isWecomServiceLink(link)) return false
  openUrl(`weixin://biz/ww/kefu/${link}${link.includes('?') ? '&' : '?'}schema=1&refkey=`).catch(onFail)
  return true
}
