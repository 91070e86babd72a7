// Every province, city and district: fetched once, then read from storage for good.
import { getStorage, setStorage } from '@/kit/storage'
import { getAreaTree, type RegionNode } from '@/tamsel/api/system/area'
import { singleFlight } from '@/tamsel/helper/async'
import { dataOf } from '@/tamsel/request'

const AREA_DATA = 'areaData'

/** The tree is large. When it does not fit into storage, it serves this run from memory. */
let unstored: RegionNode[] = []

const isTree = (value: unknown): value is RegionNode[] => Array.isArray(value) && value.length > 0

export function storedRegionTree() {
  const tree = getStorage(AREA_DATA)
  return isTree(tree) ? tree : unstored
}

const fetchRegionTree = singleFlight(async () => {
  const tree = await dataOf(getAreaTree())
  if (!isTree(tree)) return []
  try {
    setStorage(AREA_DATA, tree)
  } catch (error) {
    console.warn('[地址簿] 缓存地区数据失败', error)
    unstored = tree
  }
  return tree
})

/** Empty when the tree cannot be had; the next call asks again. */
export async function loadRegionTree() {
  const tree = storedRegionTree()
  return tree.length ? tree : fetchRegionTree()
}
