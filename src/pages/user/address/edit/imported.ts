import type { WechatAddress } from '@/kit/host/mini-program'
import type { RegionNode } from '@/tamsel/api/system/area'
import { parseJsonObject } from '@/tamsel/helper/json'
import { textOf } from '@/tamsel/helper/text'
import { addressForm } from './form'

/** The editor's query `data` for an address from WeChat. */
export const importQuery = ({ name, mobile, province, city, district, detail }: WechatAddress) =>
  JSON.stringify({
    consignee: name,
    mobile,
    province_name: province,
    city_name: city,
    district_name: district,
    address: detail,
  })

function deepestNode(nodes: RegionNode[] | undefined, [name, ...below]: string[]): RegionNode | undefined {
  const node = nodes?.find(other => other.name === name)
  return node && (deepestNode(node.children, below) ?? node)
}

/** A new form from the query `data`. A region whose province the tree does not know is left for the user to choose. */
export function importedForm(json: string, tree: RegionNode[]) {
  const { consignee, mobile, province_name, city_name, district_name, address } = parseJsonObject(json)
  const names = [province_name, city_name, district_name].map(textOf)
  const region = deepestNode(tree, names)
  return addressForm({
    name: textOf(consignee),
    mobile: textOf(mobile),
    detailAddress: textOf(address),
    ...(region && { areaId: region.id, areaName: names.filter(Boolean).join(' ') }),
  })
}
