import { SILENT } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

/** A province with its cities, a city with its districts, or a district. */
export interface RegionNode {
  id: number
  name: string
  children?: RegionNode[]
}

export const getAreaTree = () => request<RegionNode[]>({ url: '/system/area/tree', custom: SILENT })
