import { computed, ref } from 'vue'
import { filterProductsByCategory } from '@/biz/storefront/category-filter'
import { FALLBACK_CATEGORIES, withFallbackPicture } from '@/biz/storefront/fallback-catalogue'
import { onShow } from '@/kit/pages'
import { getCategoryList } from '@/tamsel/api/product/category'
import { getSpuPage } from '@/tamsel/api/product/spu'
import { useLoad } from '@/tamsel/composables/use-load'
import { sameId } from '@/tamsel/helper/id'
import { type Id, unwrap } from '@/tamsel/request'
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
  const catalogue = useLoad(fetchCatalogue, { on: 'show', refusal: 'failed', onLoaded: app.clearParamsForTabbar })
  const chosenRootId = ref<Id>()
  const chosenSubId = ref(ALL_CATEGORIES)

  const categoryList = computed(() => catalogue.data?.roots ?? [])
  /** The first root stands in for one that is not there. */
  const activeMenu = computed(() =>
    Math.max(
      categoryList.value.findIndex(({ id }) => sameId(id, chosenRootId.value)),
      0,
    ),
  )
  const root = computed(() => categoryList.value[activeMenu.value])
  const activeCategoryId = computed(
    () => root.value?.children.find(({ id }) => id === chosenSubId.value)?.id ?? ALL_CATEGORIES,
  )
  const list = computed(() => filterProductsByCategory(catalogue.data?.goods ?? [], root.value, activeCategoryId.value))

  function choose(rootId: Id | undefined) {
    chosenRootId.value = rootId
    chosenSubId.value = ALL_CATEGORIES
  }

  const selectRootCategory = (index: number) => choose(categoryList.value[index]?.id)

  function selectSubCategory(id: number) {
    chosenSubId.value = id
  }

  // Not with the answer, which would undo what has been tapped meanwhile.
  onShow(() => choose(app.paramsForTabbar.id))

  return { catalogue, categoryList, activeMenu, activeCategoryId, root, list, selectRootCategory, selectSubCategory }
}
