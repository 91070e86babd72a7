import { attachProductStore, type StoreSummary } from '@/biz/storefront/store'
import { type GoodsSpu, getSpuPage } from '@/tamsel/api/product/spu'
import { useLoad } from '@/tamsel/composables/use-load'
import { sleep } from '@/tamsel/helper/async'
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
  throw new Error('商品加载失败')
}

export const useHomeGoods = () =>
  useLoad(async (): Promise<HomeGoods[]> => (await fetchGoods()).map(item => attachProductStore(item)))
