import { compactAmount, ungrouped } from '@/biz/energy/figures'
import type { CollectorPlazaEntry } from '@/tamsel/api/energy/collector'
import type { Decimal } from '@/tamsel/api/values'
import { sameId } from '@/tamsel/helper/id'
import { firstPresent, textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import { COLLECTOR_ACCENTS, resolveCollectorTheme } from './theme'

const PLAZA_TYPES = { blue: 'normal', purple: 'high', gold: 'top' } as const

export function plazaLevelOf(entry: CollectorPlazaEntry) {
  const { key, name } = resolveCollectorTheme(entry)
  return { type: PLAZA_TYPES[key], name, accent: COLLECTOR_ACCENTS[key] }
}

export const plazaNameOf = (entry: CollectorPlazaEntry) => entry.nickname || `用户${entry.memberDisplayId ?? ''}`

export const plazaAvatarOf = (entry: CollectorPlazaEntry) =>
  firstPresent(entry.avatar, entry.avatarUrl, entry.headImage, entry.headImg)

export function collectorContactOf(entry: CollectorPlazaEntry, kind: 'wechat' | 'qq') {
  const records = [entry, entry.member ?? entry.user]
  return textOf(firstPresent(...records.flatMap(record => [record?.[kind], record?.[`${kind}Account`]])))
}

export function isOwnPlazaEntry(entry: CollectorPlazaEntry, me: { id?: Id; userId?: Id; memberId?: Id } = {}) {
  if ([entry.isSelf, entry.self, entry.currentUser].includes(true)) return true
  const mine = [me.id, me.userId, me.memberId]
  return [entry.userId, entry.memberId, entry.memberDisplayId].some(id => mine.some(own => sameId(id, own)))
}

export const formatPlazaAmount = (value: Decimal | null | undefined, digits = 2) =>
  compactAmount(ungrouped(value), digits) ?? '0'
