// Build settings that only the energy activity's service pages read, and that therefore stay out of the first script.
const settings = import.meta.env

/** The registrable domains of the real-name verification provider. Only their pages are opened in Alipay. */
export const REALNAME_PROVIDER_DOMAINS: string[] = [
  settings.VITE_REALNAME_PROVIDER_DOMAIN ?? 'verify.voltara.example',
  settings.VITE_REALNAME_PROVIDER_SECOND_DOMAIN ?? 'identity.voltara.example',
]
/** Alipay's link to its built-in browser. The page's address is appended as the query key "url". */
export const ALIPAY_WEB_LINK_PREFIX: string =
  settings.VITE_ALIPAY_WEB_LINK_PREFIX ?? 'alipays://platformapi/startapp?appId=20000067'

export const QQ_GROUP_NAME: string = settings.VITE_QQ_GROUP_NAME ?? 'Voltara 算力交流群'
export const QQ_GROUP_NUMBER: string = settings.VITE_QQ_GROUP_NUMBER ?? '100000086'
export const QQ_GROUP_INVITE_URL: string = settings.VITE_QQ_GROUP_INVITE_URL ?? 'https://m.voltara.example/qq-group'
/** The scheme and path of QQ's link to a group's card. */
export const QQ_GROUP_CARD_LINK: string = settings.VITE_QQ_GROUP_CARD_LINK ?? 'mqqapi://card/show_pslcard'
