// An order type travels as a code, as its text or as a word. Which of them a place accepts differs on purpose.
import { PayOrderType } from '@/tamsel/api/pay/order'
import { textOf } from '@/tamsel/helper/text'

/** Makes the test for a set of order types: `const isFilmOrder = orderTypeIn(PayOrderType.FILM, 'film')`. */
export const orderTypeIn =
  (...types: PayOrderType[]) =>
  (orderType: PayOrderType | null | undefined) =>
    types.map(String).includes(textOf(orderType))

export const isMallOrderType = orderTypeIn(PayOrderType.MALL, 'goods', 'mall')
export const isFilmOrderType = orderTypeIn(PayOrderType.FILM, 'film', 'movie')
export const isCouponPackageOrderType = orderTypeIn('coupon-package')

/** A benefit order's detail page tells how its payment ended, in place of the result page. */
export const isBenefitOrderType = orderTypeIn(PayOrderType.RIGHTS_PRODUCT, 'benefit')

/** A privilege order has a success page of its own. */
export const isPrivilegeOrderType = orderTypeIn(PayOrderType.MEMBER_RECHARGE, 'rights')
