// Phone and electricity are numbered in four ways: as orders, as tabs, at the cashier and on coupons.
import { PayOrderType } from '@/tamsel/api/pay/order'
import { RECHARGE_ORDER_STATUS, RECHARGE_ORDER_TYPE, type RechargeOrderType } from '@/tamsel/api/recharge'

const { PHONE, ELECTRICITY } = RECHARGE_ORDER_TYPE

/** Whatever is not electricity counts as a phone top-up. */
export const isElectricity = (orderType: unknown) => Number(orderType) === ELECTRICITY

export const orderTypeOf = (value: unknown): RechargeOrderType => (isElectricity(value) ? ELECTRICITY : PHONE)

export const payOrderTypeOf = (orderType: unknown) =>
  isElectricity(orderType) ? PayOrderType.ELECTRIC_RECHARGE : PayOrderType.PHONE_RECHARGE

/** Headings lean the other way: whatever is not a phone top-up reads as electricity. */
export const kindWord = (orderType: unknown) => (Number(orderType) === PHONE ? '话费' : '电费')

export const KIND_TAB = { PHONE: 0, ELECTRICITY: 1 } as const

export const RECHARGE_KIND_TABS = [
  { name: '话费充值', value: KIND_TAB.PHONE },
  { name: '电费充值', value: KIND_TAB.ELECTRICITY },
] as const

export const RECHARGE_STATUS_TABS = [
  { name: '全部', value: '' },
  { name: '待付款', value: String(RECHARGE_ORDER_STATUS.NOT_STARTED) },
  { name: '充值中', value: String(RECHARGE_ORDER_STATUS.RECHARGING) },
  { name: '充值成功', value: String(RECHARGE_ORDER_STATUS.CREDITED) },
  { name: '部分充值成功', value: String(RECHARGE_ORDER_STATUS.PARTLY_CREDITED) },
  { name: '充值失败', value: String(RECHARGE_ORDER_STATUS.FAILED) },
]
