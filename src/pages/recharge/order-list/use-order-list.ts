import { computed, reactive, ref } from 'vue'
import { readRows } from '@/biz/recharge/answer'
import { orderTypeOf, RECHARGE_STATUS_TABS } from '@/biz/recharge/kinds'
import { defineEvent } from '@/kit/events'
import { usePageQuery } from '@/kit/pages'
import {
  getOrderList,
  type RechargeOrder,
  type RechargeOrderQuery,
  type RechargeOrderType,
} from '@/tamsel/api/recharge'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
import { whole } from '@/tamsel/helper/number'
import type { PageQuery } from '@/tamsel/request'
import { RECHARGE_ORDER_DELETED } from '../order-actions'
import { useAccountReveal } from '../use-account-reveal'

type Search = Partial<RechargeOrderQuery>

/** Its fields take the place of the list's search; kind and status stay. */
export const SEARCH = defineEvent<Search | undefined>('search')

export type ListedOrder = RechargeOrder & { payDeadline: number }

export function useOrderList() {
  const query = usePageQuery<{ type: string; orderType: string; curType: string }>()
  const curType = ref(orderTypeOf(query.type || query.orderType || query.curType))
  const curTabIndex = ref(0)
  const search = ref<Search>({ orderNo: '', time: '' })
  const keyword = computed(() => search.value.keyword ?? '')
  const accounts = useAccountReveal()

  async function readPage({ pageNo, pageSize }: PageQuery): Promise<ListedOrder[]> {
    const status = RECHARGE_STATUS_TABS[curTabIndex.value]?.value
    const filter = { orderType: curType.value, orderStatus: status ? Number(status) : ('' as const) }
    const orders = await readRows(getOrderList({ pageSize, ...search.value, ...filter, pageNo }))
    return orders.map(order => ({ ...order, payDeadline: Date.now() + whole(order.cancelTime) * 1000 }))
  }

  const list = usePagedList(readPage, { member: true, endsOn: 'empty', refusal: 'failed' })

  function showStatus(index: number) {
    curTabIndex.value = index
    return list.restart()
  }

  function showType(type: RechargeOrderType) {
    curType.value = type
    return showStatus(0)
  }

  async function searchFor(text: string) {
    if (text.trim() === keyword.value) return
    search.value.keyword = text.trim()
    accounts.maskAll()
    await list.restart()
  }

  SEARCH.on(fields => {
    search.value = { ...fields }
    void list.restart()
  })
  RECHARGE_ORDER_DELETED.on(id => void list.remove(id))

  return reactive({ curType, curTabIndex, keyword, list, accounts, showType, showStatus, searchFor })
}
