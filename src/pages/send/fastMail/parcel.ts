/*
 * Turns loosely typed parcel input into one normal form, or throws a message that can be shown to
 * the user. Title, weight, count and size are checked in that order, so the first gap decides the
 * message. Sizes are kept as text joined by "*", which the helpers further down split again for
 * display and for the volume.
 */
import Big from 'big.js'
import { textOf } from '@/tamsel/helper/text'

/**
 * These are suggestions: `normalizeParcel` accepts any title that is not blank.
 */
export const PARCEL_ITEM_PRESETS = ['普货', '衣服鞋子', '文件', '书籍', '护肤品', '酒水', '数码产品', '箱包']

const CUBIC_METRES_PER_CM3 = '0.000001'

/** What one recipient is sent. Only `normalizeParcel` makes one. */
export interface ParcelInfo {
  itemTitle: string
  /** Kilograms. */
  goodsWeight: string
  goodsCount: number
  /** "30*20*10", in cm; empty without a size. */
  goodsVolume: string
}

export function requirePositiveNumber(value: unknown, message: string) {
  // Other types count as 0 and are refused. `Number(true)` would otherwise pass as 1.
  const number = typeof value === 'string' || typeof value === 'number' ? Number(value) : 0
  if (!Number.isFinite(number) || number <= 0) throw new Error(message)
  return number
}

/** "01.50" → "1.5", and never a power of ten. */
const positiveText = (value: unknown, message: string) => Big(requirePositiveNumber(value, message)).toFixed()

function normalizeSize(size: string) {
  if (!size) return ''
  // "30x20×10" gives three sides, "30*20" only two. "30**10" also gives three, but the empty one
  // in the middle becomes 0 and is refused as a side.
  const sides = size.split(/[xX×*]/)
  if (sides.length !== 3) throw new Error('体积请填写完整的长、宽、高')
  return sides.map(side => positiveText(side, '体积的长、宽、高必须大于 0')).join('*')
}

export function normalizeParcel(input: Partial<Record<keyof ParcelInfo, unknown>> | null): ParcelInfo {
  const itemTitle = textOf(input?.itemTitle)
  if (!input || !itemTitle) throw new Error('请先填写物品信息并选择物品名称')
  const goodsWeight = positiveText(input.goodsWeight, '请填写大于 0 的有效重量')
  const goodsCount = requirePositiveNumber(input.goodsCount, '请填写正确的物品件数')
  // 1.5 passes the check for a positive number and is stopped here.
  if (!Number.isSafeInteger(goodsCount)) throw new Error('物品件数必须为正整数')
  return { itemTitle, goodsWeight, goodsCount, goodsVolume: normalizeSize(textOf(input.goodsVolume)) }
}

export const sidesOf = (parcel: ParcelInfo | null) => (parcel?.goodsVolume ? parcel.goodsVolume.split('*') : [])

/** 30 × 20 × 10 cm → "0.006"; empty without a size. */
export function cubicMetresOf(parcel: ParcelInfo) {
  const sides = sidesOf(parcel)
  // Big multiplies the decimal text exactly, and `toFixed` writes it without an exponent: 0.1 × 1
  // × 1 cm gives "0.0000001", not "1e-7".
  return sides.length > 0 ? sides.reduce((volume, side) => volume.times(side), Big(CUBIC_METRES_PER_CM3)).toFixed() : ''
}

export const parcelSummary = (parcel: ParcelInfo | null) =>
  parcel ? `${parcel.itemTitle} · ${parcel.goodsWeight}kg · ${parcel.goodsCount}件` : '请选择寄件物品'
