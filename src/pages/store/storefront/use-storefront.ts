import { shallowRef } from 'vue'
import { withFallbackPicture } from '@/biz/storefront/fallback-catalogue'
import { normalizeStorefront } from '@/biz/storefront/store'
import { type GoodsSpu, getSpuListByIds, getSpuPage } from '@/tamsel/api/product/spu'
import { getStorefront } from '@/tamsel/api/product/store'
import { useLoad } from '@/tamsel/composables/use-load'
import { unwrap } from '@/tamsel/request'
import { decorationGoodsIds, type StoreStock } from './shelves'

/** The most goods that one call answers. */
const SLICE = 100

const withPictures = (goods: GoodsSpu[] | undefined) => (goods ?? []).filter(Boolean).map(withFallbackPicture)

async function lookUp(ids: number[]) {
  const goods: GoodsSpu[] = []
  for (let start = 0; start < ids.length; start += SLICE)
    goods.push(...withPictures(await unwrap(getSpuListByIds(ids.slice(start, start + SLICE)))))
  return goods
}

/** The front shows as soon as it has come, and stays when the goods then fail. A retry asks for both again. */
export function useStorefront(storeId: number) {
  const front = shallowRef(normalizeStorefront())

  async function loadStorefront(): Promise<StoreStock | undefined> {
    const answer = storeId ? await unwrap(getStorefront(storeId)) : undefined
    if (!answer?.store?.id) return undefined
    front.value = normalizeStorefront(answer)

    const { blocks } = front.value.decoration
    const page = await unwrap(getSpuPage({ pageNo: 1, pageSize: SLICE, storeId }))
    return {
      storeId,
      blocks,
      goods: withPictures(page?.list),
      decorationGoods: await lookUp(decorationGoodsIds(blocks)),
    }
  }

  return { front, stock: useLoad(loadStorefront) }
}
