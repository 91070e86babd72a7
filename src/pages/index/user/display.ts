import { staticUrl } from '@/tamsel/router/url'

export const mallPicture = (name: string) => staticUrl(`/static/mall-assets-v20260908/mall-design/20260908/${name}.png`)

/** "13800138000" → "138 **** 8000"; what is not eleven digits stays as it is. */
export const maskedMobile = (mobile: string) => mobile.replace(/^(\d{3})\d{4}(\d{4})$/, '$1 **** $2')
