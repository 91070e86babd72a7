import type { DictEntry } from '@/tamsel/api/system/dict'
import { defineArea } from '../core/area'

const numbered = (...labels: string[]): DictEntry[] =>
  labels.map((label, index) => ({ label, value: String(index + 1) }))

const dictionaries = new Map<string | undefined, DictEntry[]>([
  ['brokerage_bank_name', numbered('青禾银行', '临江商业银行', '远山农商银行', '海晏银行', '长亭储蓄银行')],
])

export default defineArea({
  operations: { 'GET /system/dict-data/type': ({ query }) => dictionaries.get(query.type) ?? [] },
})
