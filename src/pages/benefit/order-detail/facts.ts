/*
 * Turns a benefit order into the rows of text that its detail page lists.
 */
import {
  benefitComputeStatusText,
  benefitFulfillmentText,
  benefitOrderStatusText,
  benefitPayStatusText,
  benefitRefundText,
  refundStatusOf,
} from '@/biz/benefit/order-texts'
import { normalizeBenefitPrice } from '@/biz/benefit/price'
import { benefitCentsText } from '@/biz/benefit/product'
import type { BenefitOrder } from '@/tamsel/api/benefit'
import { waitingForCode } from './verification'

/**
 * The value is false where a condition before && did not hold, as for an order without a coupon.
 */
export type Fact = [name: string, value: string | false | undefined]

const WAITING_FOR_CODE = '等待获取验证码'

/**
 * Waiting for a code goes before the order's own status, here and in the fulfillment row.
 */
export const headline = (order: BenefitOrder) =>
  waitingForCode(order) ? WAITING_FOR_CODE : benefitOrderStatusText(order)

/**
 * A missing coupon price becomes NaN, which is not above 0, so it gives false just as a price of 0
 * does.
 */
export const stateFacts = (order: BenefitOrder): Fact[] => [
  ['优惠券抵扣', Number(order.couponPrice) > 0 && `-¥${benefitCentsText(order.couponPrice)}`],
  ['支付状态', benefitPayStatusText(order)],
  ['算力状态', normalizeBenefitPrice(order).hasCompute && benefitComputeStatusText(order.computeStatus)],
  ['充值状态', waitingForCode(order) ? WAITING_FOR_CODE : benefitFulfillmentText(order.fulfillmentStatus)],
  ['售后状态', benefitRefundText(refundStatusOf(order))],
]

export const resultFacts = (order: BenefitOrder): Fact[] => [
  ['会员套餐', order.providerMember],
  ['到期时间', order.providerExpiry],
]

/**
 * A key other than phone is its own label, and an empty value shows as a dash.
 */
export const formFacts = ({ formValues }: BenefitOrder) =>
  Object.entries(formValues ?? {}).map(([key, value]): Fact => [key === 'phone' ? '充值手机号' : key, value || '—'])
