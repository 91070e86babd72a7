import { ref, shallowRef } from 'vue'
import { attachProductStore, type StoreSummary } from '@/biz/storefront/store'
import { type GoodsSpu, getSpuPage } from '@/tamsel/api/product/spu'
import { latestOnly, sleep } from '@/tamsel/helper/async'
import { answerOf, isSuccess, messageOf } from '@/tamsel/request'

type HomeGoods = Omit<GoodsSpu, 'store'> & { store: StoreSummary }

const ATTEMPTS = 3
const PAUSE_STEP_MS = 300

/** The app often starts before the phone's network has woken up, so one failure is not yet worth telling. */
async function fetchGoods() {
  for (let attempt = 1; attempt <= ATTEMPTS; attempt++) {
    const answer = await answerOf(getSpuPage({ pageNo: 1, pageSize: 100 }))
    if (isSuccess(answer)) return answer.data?.list ?? []
    console.warn(`首页商品接口第 ${attempt} 次加载失败`, messageOf(answer, '商品加载失败'))
    if (attempt < ATTEMPTS) await sleep(attempt * PAUSE_STEP_MS)
  }
  return undefined
}

export function useHomeGoods() {
  const products = shallowRef<HomeGoods[]>([])
  const status = ref<'loading' | 'loaded' | 'failed'>('loading')
  const loads = latestOnly()

  async function loadHomeProducts() {
    const isLatest = loads.begin()
    status.value = 'loading'
    const goods = await fetchGoods()
    if (!isLatest()) return
    products.value = goods?.map(item => attachProductStore(item)) ?? []
    status.value = goods ? 'loaded' : 'failed'
  }

  return { products, status, loadHomeProducts }
}
