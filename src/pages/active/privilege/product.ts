import { RIGHTS_PRODUCT_TYPE, type RightsCategory, type RightsProductRecord } from '@/tamsel/api/rights'
import { firstPresent } from '@/tamsel/helper/text'
import { normalizeRightsImageUrl, toNumberOr } from './values'

export type RightsKind = 'card' | 'direct'

export const UNNAMED_PRODUCT = '权益商品'

const RIGHTS_PLACEHOLDER_THEMES = ['orange', 'blue', 'dark', 'pink', 'cyan', 'gray', 'gold'].map(hue => `theme-${hue}`)

const KIND_TEXTS = {
  card: { deliveryText: '自动发货', buttonText: '提取卡密' },
  direct: { deliveryText: '自动充值', buttonText: '立即购买' },
}

export const isRightsKind = (value: unknown): value is RightsKind => value === 'card' || value === 'direct'

export const kindOf = (typeValue: unknown): RightsKind =>
  Number(typeValue) === RIGHTS_PRODUCT_TYPE.DIRECT ? 'direct' : 'card'

export const categoryPicture = ({ picUrl, image, icon }: Partial<RightsCategory>) => picUrl || image || icon || ''

/** What a category says about itself, or about its products of one kind. */
export function categoryText({ instructions, introductions }: Partial<RightsCategory>, kind?: RightsKind) {
  const said = instructions || introductions || ''
  if (typeof said === 'string') return said
  const aboutKind = kind && (kind === 'direct' ? said.productDescription : said.productDescriptionCard)
  return aboutKind || said.instructions || ''
}

export function normalizeRightsProduct(raw: RightsProductRecord, category: Partial<RightsCategory> = {}, index = 0) {
  const typeValue = toNumberOr(firstPresent(raw.type, raw.productType, RIGHTS_PRODUCT_TYPE.CARD))
  const type = kindOf(typeValue)
  const price = toNumberOr(firstPresent(raw.vipPrice, raw.price))
  const facePrice = toNumberOr(firstPresent(raw.facePrice, raw.marketPrice, raw.price, price))
  const save = firstPresent(raw.totalDiscountAmount, raw.vipDiscountAmount, raw.savePrice, facePrice - price)
  const picture = firstPresent(raw.picUrl, raw.image, raw.imgUrl, raw.logo, raw.icon, raw.cover)
  return {
    id: raw.id,
    code: raw.thirdProductId || raw.id,
    title: raw.name || category.name || UNNAMED_PRODUCT,
    shortName: raw.name || UNNAMED_PRODUCT,
    description: raw.description || raw.introduction || categoryText(category, type),
    category,
    raw,
    image: normalizeRightsImageUrl(picture ?? categoryPicture(category)),
    price,
    facePrice,
    marketPrice: facePrice,
    save: Math.max(0, toNumberOr(save)),
    stock: toNumberOr(firstPresent(raw.stock, raw.stockNum)),
    status: raw.status,
    type,
    typeValue,
    ...KIND_TEXTS[type],
    timeText: '',
    logoText: [...String(raw.name || category.name || '权益')].slice(0, 3).join(''),
    theme: RIGHTS_PLACEHOLDER_THEMES[index % RIGHTS_PLACEHOLDER_THEMES.length],
  }
}

export type RightsProduct = ReturnType<typeof normalizeRightsProduct>
