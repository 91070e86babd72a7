import type { RegionNode } from '@/tamsel/api/system/area'
import { nodesAt } from '@/tamsel/ui/su-picker/tree'

export interface RegionChoice {
  province_name: string
  province_id: number
  city_name: string
  city_id: number
  district_name: string
  district_id: number
}

/** Nothing for a province without cities or a city without districts. */
export function regionChoice(tree: RegionNode[], indexes: number[]): RegionChoice | undefined {
  const [province, city, district] = nodesAt(tree, indexes)
  if (!province || !city || !district) return undefined
  return {
    province_name: province.name,
    province_id: province.id,
    city_name: city.name,
    city_id: city.id,
    district_name: district.name,
    district_id: district.id,
  }
}
