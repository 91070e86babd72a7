import { jsonOrText } from '@/kit/network'
import { isRecord } from '@/tamsel/helper/record'
import { firstPresent } from '@/tamsel/helper/text'
import type { ShownOrder } from './order'
import { formatRightsTime } from './values'

export interface CardSecretView {
  lines: { label: string; value: string }[]
  /** The exchange picture; empty when there is none. */
  qrUrl: string
}

/** Every provider has its own names for the same things. */
const LINE_FIELDS = {
  卡号: ['cardNo', 'cardNum', 'cardNumber', 'account', 'code', 'cardCode'],
  卡密: ['cardPassword', 'cardPwd', 'password', 'pwd', 'secret', 'key'],
  链接: ['url', 'link', 'exchangeUrl', 'cardUrl', 'receiveUrl'],
}
const PICTURE_FIELDS = ['qrCode', 'qrCodeUrl', 'exchangePicture', 'image', 'picUrl']

const TEXT_OR_NUMBER = /"(?:[^"\\]|\\.)*"|-?\d[\d.eE+-]*/g

/** Numbers are read as texts: a card number of twenty digits would lose its last ones to floating point. */
const parsed = (json: string) =>
  jsonOrText(json.replace(TEXT_OR_NUMBER, token => (token.startsWith('"') ? token : `"${token}"`)))

function secretIn(card: unknown): CardSecretView {
  const read = (names: string[]) => (isRecord(card) ? String(firstPresent(...names.map(name => card[name])) ?? '') : '')
  const lines = Object.entries(LINE_FIELDS).map(([label, names]) => ({ label, value: read(names) }))
  return { lines: lines.filter(line => line.value), qrUrl: read(PICTURE_FIELDS) }
}

export const isDelivered = ({ lines, qrUrl }: CardSecretView) => lines.length > 0 || qrUrl !== ''

/** A text in which nothing is recognised is the password itself. */
export function parseCardSecret(thirdCard: unknown): CardSecretView {
  if (typeof thirdCard !== 'string' || !thirdCard.trim()) return secretIn(thirdCard)
  const secret = secretIn(parsed(thirdCard))
  return isDelivered(secret) ? secret : { lines: [{ label: '卡密', value: thirdCard }], qrUrl: '' }
}

export function warrantyEnd(order: ShownOrder) {
  const { thirdCardWarrantyPeriod, guaranteeEndTime, exchangeExpireTime, expireTime, createTime } = order
  return formatRightsTime(
    firstPresent(thirdCardWarrantyPeriod, guaranteeEndTime, exchangeExpireTime, expireTime, createTime),
  )
}
