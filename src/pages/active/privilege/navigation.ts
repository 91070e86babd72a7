// The shop's pages open one another past the route table's login rule: a visitor meets the login popup on arrival.
import { navigateTo } from '@/kit/pages'
import { offerStorage } from '@/kit/storage'
import { PayOrderType } from '@/tamsel/api/pay/order'
import { toast } from '@/tamsel/helper/toast'
import { openPage, replacePage } from '@/tamsel/router'
import type { ShownOrder } from './order'
import { payOrderKey } from './storage'

const SHOP_PAGES = {
  search: '/pages/active/privilege/search',
  detail: '/pages/active/privilege/detail',
  confirm: '/pages/active/privilege/confirm',
  'order-list': '/pages/active/privilege/order-list',
  'order-detail': '/pages/active/privilege/order-detail',
}

type ShopPage = keyof typeof SHOP_PAGES

export const openShopPage = (page: ShopPage, query?: object, handover?: unknown) =>
  openPage(SHOP_PAGES[page], query, handover)

export async function openPrivilegeSearch() {
  console.info('[权益中心] 点击搜索会员权益')
  await navigateTo(SHOP_PAGES.search)
    .catch(error => {
      console.warn('[权益中心] 搜索页跳转失败', error)
      return navigateTo('./search')
    })
    .catch(error => {
      console.warn('[权益中心] 搜索页相对路径跳转失败', error)
      toast('搜索页打开失败')
    })
}

/** Opens the goods of the order's category, or all goods when it names none. */
export function orderAgain({ category, product }: ShownOrder, { replace = false } = {}) {
  const query = { categoryId: category?.id || product?.categoryId || undefined }
  return (replace ? replacePage : openPage)(SHOP_PAGES.detail, query)
}

export async function payRightsOrder({ id, payOrderId }: ShownOrder) {
  if (!payOrderId) return
  if (id) offerStorage(payOrderKey(payOrderId), id)
  const query = { id: payOrderId, orderType: PayOrderType.MEMBER_RECHARGE, rightsOrderId: id ?? '' }
  await openPage('/pages/pay/index', query)
}
