import { PayOrderType } from '@/tamsel/api/pay/order'
import {
  benefitOrderRoute,
  filmOrderRoute,
  PARCEL_PAGE,
  type PayRoute,
  payOrderListRoute,
} from '@/tamsel/platform/pay/routes'
import type { Id } from '@/tamsel/request'
import { HOME_PAGE, RECHARGE_PAGE } from '@/tamsel/router/paths'

export interface ResultAction extends PayRoute {
  text: string
}

const to = (text: string, path: string): ResultAction => ({ text, path, params: {} })

const HOME = to('返回首页', HOME_PAGE)
const MALL_ORDERS = to('查看订单', '/pages/order/list')
const PRIVILEGE_ORDERS = to('查看订单', '/pages/active/privilege/order-list')

const afterTopUp = (orderType: PayOrderType) => ({
  confirm: { text: '查看订单', ...payOrderListRoute(orderType) },
  cancel: to('返回充值页面', RECHARGE_PAGE),
})

/** The buttons of the dialog that says "paid". An order type without a row gets a confirm button that leads nowhere. */
export function resultActions(orderType: string, id: Id): { confirm?: ResultAction; cancel?: ResultAction } {
  switch (orderType) {
    case 'benefit':
      return {
        confirm: { text: '查看权益订单', ...benefitOrderRoute(id) },
        cancel: to('返回权益列表', '/pages/benefit/index'),
      }
    case '1':
      return afterTopUp(PayOrderType.PHONE_RECHARGE)
    case '2':
      return afterTopUp(PayOrderType.ELECTRIC_RECHARGE)
    case '3':
      return { confirm: to('继续下单', '/pages/movie/index'), cancel: { text: '查看订单', ...filmOrderRoute(id) } }
    case '4':
      return { confirm: PRIVILEGE_ORDERS, cancel: PRIVILEGE_ORDERS }
    case '5':
      return { confirm: to('继续下单', PARCEL_PAGE), cancel: to('查看订单', PARCEL_PAGE) }
    case '7':
    case '13':
      return { confirm: MALL_ORDERS, cancel: HOME }
    case '11':
      return { confirm: MALL_ORDERS }
    case '66':
      return { confirm: to('确定', PARCEL_PAGE), cancel: to('取消', HOME_PAGE) }
    default:
      return {}
  }
}
