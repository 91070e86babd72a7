import type { RegionNode } from '@/tamsel/api/system/area'
import { parseAddress } from './parse-address'

/** "北京市" → "北京", "广西壮族自治区" → "广西壮族", "朝阳区" → "朝阳" */
const normalizeAreaName = (name: string) =>
  name
    .replace(/[\s·]/g, '')
    .replace(/(省|市|自治区|特别行政区|自治州|地区|盟)$/, '')
    .replace(/[区县旗]$/, '')

export function findAreaByName(nodes: RegionNode[] | undefined, text: string) {
  const normalized = normalizeAreaName(text)
  if (!Array.isArray(nodes)) return undefined
  return (
    nodes.find(({ name }) => name.trim() === text.trim()) ??
    nodes.find(({ name }) => normalized && normalizeAreaName(name) === normalized)
  )
}

/** An only child needs no naming: whoever writes "北京 朝阳区" means the one city of that province. */
function childByName(parent: RegionNode | undefined, text: string) {
  const children = parent?.children
  return findAreaByName(children, text) ?? (children?.length === 1 ? children[0] : undefined)
}

function matchRegion(tree: RegionNode[], names: Record<'province' | 'city' | 'district', string>) {
  const province = findAreaByName(tree, names.province)
  const city = childByName(province, names.city)
  const district = childByName(city, names.district)
  if (!province?.id || !city || !district) return { areaId: null, areaName: '', regionMatched: false }
  return { areaId: district.id, areaName: `${province.name} ${city.name} ${district.name}`, regionMatched: true }
}

/** Nothing for a text without any province, city or district. */
export function recognizeAddress(text: string, tree: RegionNode[]) {
  const { phone, ...parsed } = parseAddress(text.trim(), tree)
  if (!parsed.province && !parsed.city && !parsed.district) return undefined
  return { ...parsed, mobile: phone.replace(/\D/g, '').slice(0, 11), ...matchRegion(tree, parsed) }
}
