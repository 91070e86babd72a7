import { computed, ref } from 'vue'
import { filterProductsByCategory } from '@/biz/storefront/category-filter'
import { FALLBACK_CATEGORIES, withFallbackPicture } from '@/biz/storefront/fallback-catalogue'
import { getCategoryList } from '@/tamsel/api/product/category'
import { getSpuPage } from '@/tamsel/api/product/spu'
import { useLoad } from '@/tamsel/composables/use-load'
import { sameId } from '@/tamsel/helper/id'
import { unwrap } from '@/tamsel/request'
import { useAppStore } from '@/tamsel/stores/app'
import { buildCategoryTree } from './tree'

export const ALL_CATEGORIES = 0

async function fetchCatalogue() {
  const [categories, page] = await Promise.all([
    unwrap(getCategoryList()),
    unwrap(getSpuPage({ pageNo: 1, pageSize: 100 })),
  ]).catch(error => {
    console.warn('[Category] 分类接口不可用', error)
    throw error
  })
  const goods = (page?.list ?? []).map(withFallbackPicture)
  const roots = buildCategoryTree(categories ?? [], goods, FALLBACK_CATEGORIES)
  return roots.length > 0 ? { goods, roots } : undefined
}

/** Categories and goods come in one load; choosing among them asks for nothing. */
export function useCatalogue() {
  const app = useAppStore()
  const catalogue = useLoad(fetchCatalogue, { on: 'show', refusal: 'failed', onLoaded: selectHandedOverRoot })
  const activeMenu = ref(0)
  const activeCategoryId = ref(ALL_CATEGORIES)

  const categoryList = computed(() => catalogue.data?.roots ?? [])
  const root = computed(() => categoryList.value[activeMenu.value])
  const list = computed(() => filterProductsByCategory(catalogue.data?.goods ?? [], root.value, activeCategoryId.value))

  function selectRootCategory(index: number) {
    activeMenu.value = index
    activeCategoryId.value = ALL_CATEGORIES
  }

  function selectSubCategory(id: number) {
    activeCategoryId.value = id
  }

  function selectHandedOverRoot(): void {
    const index = categoryList.value.findIndex(({ id }) => sameId(id, app.paramsForTabbar.id))
    app.clearParamsForTabbar()
    selectRootCategory(Math.max(index, 0))
  }

  return { catalogue, categoryList, activeMenu, activeCategoryId, root, list, selectRootCategory, selectSubCategory }
}
