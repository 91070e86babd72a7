import { computed } from 'vue'
import { type FallbackProduct, fallbackProducts, withFallbackPicture } from '@/biz/storefront/fallback-catalogue'
import { type GoodsSpu, getSettlementProduct, getSpuPage, type SpuPageQuery } from '@/tamsel/api/product/spu'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
import { mergeSettlementPromotions } from '@/tamsel/mall/promotion'
import { answerOf, dataOf, isSuccess, type PageQuery } from '@/tamsel/request'

export type GoodsFilter = Omit<SpuPageQuery, keyof PageQuery>
type ListedGoods = (GoodsSpu | FallbackProduct) & { displayKey?: string }

const PAGE_SIZE = 6

async function withPromotions(goods: ListedGoods[]) {
  const ids = goods.map(({ id }) => id).join(',')
  if (ids) mergeSettlementPromotions(goods, await dataOf(getSettlementProduct(ids)))
  return goods
}

async function fetchGoodsPage(query: SpuPageQuery) {
  const answer = await answerOf(getSpuPage(query))
  if (!isSuccess(answer)) {
    console.warn('[GoodsList] 商品列表接口不可用', answer)
    return false
  }
  const found = answer.data?.list?.map(withFallbackPicture) ?? []
  const list = found.length === 0 && query.pageNo === 1 ? fallbackProducts() : found
  return { ...answer, data: { list: await withPromotions(list), total: found.length > 0 ? answer.data.total : 0 } }
}

/** Goods page by page, with their promotions. The built-in goods stand in for a first page that is empty or fails. */
export function useGoodsList(filter: () => GoodsFilter) {
  const list = usePagedList<ListedGoods>(page => fetchGoodsPage({ ...page, ...filter() }), { pageSize: PAGE_SIZE })
  const hasFailed = computed(() => list.status.value === 'failed' && list.items.value.length === 0)

  return {
    goods: computed<ListedGoods[]>(() => (hasFailed.value ? fallbackProducts() : list.items.value)),
    status: computed(() => (hasFailed.value ? 'noMore' : list.status.value)),
    isFirstLoad: list.isFirstLoad,
    restart: () => list.reload({ clear: true }),
    async loadMore() {
      if (!hasFailed.value) await list.loadMore()
    },
  }
}
