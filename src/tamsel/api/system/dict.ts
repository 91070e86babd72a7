/*
 * Fetches the label and value pairs of one dictionary type.
 */
import { requestList } from '@/tamsel/request'

export interface DictEntry {
  label: string
  value: string
}

export const getDictDataListByType = (type: string) =>
  requestList<DictEntry>({ url: '/system/dict-data/type', params: { type } })
