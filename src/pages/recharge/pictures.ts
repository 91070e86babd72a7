import { staticCssUrl, staticUrl } from '@/tamsel/router/url'

/** As `s-empty` takes it. */
export const EMPTY_PICTURE = '/static/images/huafei_quesheng@2x.png'

export const picture = (file: string) => staticUrl(`/static/recharge/${file}`)
export const backgroundPicture = (file: string) => staticCssUrl(`/static/recharge/${file}`)
