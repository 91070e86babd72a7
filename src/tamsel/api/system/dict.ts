import { request } from '@/tamsel/request'

export interface DictEntry {
  label: string
  value: string
}

export const getDictDataListByType = (type: string) =>
  request<DictEntry[]>({ url: '/system/dict-data/type', params: { type } })
