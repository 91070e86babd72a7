// The cashier's own tests of order types. They are narrower than those of the order lists.
import { PayOrderType } from '@/tamsel/api/pay/order'
import { orderTypeIn } from '@/tamsel/platform/pay/order-types'

export const isWalletTopUp = orderTypeIn(PayOrderType.WALLET_RECHARGE, 'recharge')
export const isPhoneOrPowerTopUp = orderTypeIn(PayOrderType.PHONE_RECHARGE, PayOrderType.ELECTRIC_RECHARGE)
export const isFilmTicket = orderTypeIn(PayOrderType.FILM)
