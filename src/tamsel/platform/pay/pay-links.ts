// The backend chooses what the phone is told to open, so each kind of link is checked before it is handed on.

const PAY_PAGE = /^https:\/\/[^/?#\s]+([/?#]\S*)?$/i
const ALIPAY_START_LINK = /^alipays:\/\/platformapi\/startapp\?([^#]*)(#.*)?$/i

export const isPayPageAddress = (address: string) => PAY_PAGE.test(address)

/** Alipay's link that starts one of its inner apps; it has to say which. */
export function isAlipayStartLink(link: string) {
  const query = ALIPAY_START_LINK.exec(link)?.[1] ?? ''
  return query.split('&').some(field => /^appId=./.test(field))
}
