import { computed, ref, shallowRef } from 'vue'
import { filterProductsByCategory } from '@/biz/storefront/category-filter'
import { FALLBACK_CATEGORIES, withFallbackPicture } from '@/biz/storefront/fallback-catalogue'
import { getCategoryList } from '@/tamsel/api/product/category'
import { type GoodsSpu, getSpuPage } from '@/tamsel/api/product/spu'
import { latestOnly } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { isSuccess, messageOf } from '@/tamsel/request'
import { useAppStore } from '@/tamsel/stores/app'
import { buildCategoryTree, type Category } from './tree'

export const ALL_CATEGORIES = 0

async function fetchCatalogue() {
  const [categories, page] = await Promise.all([getCategoryList(), getSpuPage({ pageNo: 1, pageSize: 100 })])
  if (!isSuccess(categories)) throw new Error(messageOf(categories, '分类加载失败'))
  if (!isSuccess(page)) throw new Error(messageOf(page, '商品加载失败'))
  const goods = (page.data?.list ?? []).map(withFallbackPicture)
  return { goods, roots: buildCategoryTree(categories.data ?? [], goods, FALLBACK_CATEGORIES) }
}

/** Categories and goods come in one load; choosing among them asks for nothing. */
export function useCatalogue() {
  const app = useAppStore()
  const loads = latestOnly()

  const status = ref<'loading' | 'loaded' | 'failed'>('loading')
  const categoryList = shallowRef<Category[]>([])
  const catalogProducts = shallowRef<GoodsSpu[]>([])
  const activeMenu = ref(0)
  const activeCategoryId = ref(ALL_CATEGORIES)

  const root = computed(() => categoryList.value[activeMenu.value])
  const list = computed(() => filterProductsByCategory(catalogProducts.value, root.value, activeCategoryId.value))

  function selectRootCategory(index: number) {
    activeMenu.value = index
    activeCategoryId.value = ALL_CATEGORIES
  }

  function selectSubCategory(id: number) {
    activeCategoryId.value = id
  }

  function selectHandedOverRoot() {
    const index = categoryList.value.findIndex(({ id }) => sameId(id, app.paramsForTabbar.id))
    app.clearParamsForTabbar()
    selectRootCategory(Math.max(index, 0))
  }

  async function loadCategoryPage() {
    const isLatest = loads.begin()
    status.value = 'loading'
    const catalogue = await fetchCatalogue().catch(error => console.warn('分类接口不可用', error))
    if (!isLatest()) return
    categoryList.value = catalogue?.roots ?? []
    catalogProducts.value = catalogue?.goods ?? []
    status.value = catalogue ? 'loaded' : 'failed'
    if (categoryList.value.length > 0) selectHandedOverRoot()
  }

  return {
    status,
    categoryList,
    activeMenu,
    activeCategoryId,
    root,
    list,
    selectRootCategory,
    selectSubCategory,
    loadCategoryPage,
  }
}
