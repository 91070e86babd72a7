import type { RegionNode } from '@/tamsel/api/system/area'
import regionSeeds from '../../data/regions.json' with { type: 'json' }
import { defineArea } from '../core/area'

const regions: RegionNode[] = regionSeeds

/** 330106 → "浙江省 杭州市 西湖区"; nothing for an id that is no district. */
export function districtName(areaId: number | null) {
  for (const province of regions) {
    for (const city of province.children ?? []) {
      const district = city.children?.find(({ id }) => id === areaId)
      if (district) return `${province.name} ${city.name} ${district.name}`
    }
  }
}

export default defineArea({ operations: { 'GET /system/area/tree': () => regions } })
