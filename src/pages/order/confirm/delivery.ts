import type { Address } from '@/tamsel/api/member/address'
import type { PickupStore } from '@/tamsel/api/trade/delivery'
import { ORDER_DELIVERY_TYPE } from '@/tamsel/api/trade/order'
import { isValidMobile } from '@/tamsel/helper/text'

/** How the goods reach the buyer: sent to `addressInfo`, or fetched from `pickUpInfo` by the receiver. */
export interface DeliverySelection {
  deliveryType: number
  /** Whether the buyer is offered the choice between the two. */
  isPickUp: boolean
  addressInfo?: Address
  pickUpInfo?: PickupStore
  receiverName: string
  receiverMobile: string
}

export const expressDelivery = (): DeliverySelection => ({
  deliveryType: ORDER_DELIVERY_TYPE.EXPRESS,
  isPickUp: false,
  receiverName: '',
  receiverMobile: '',
})

export const isExpress = ({ deliveryType }: DeliverySelection) => deliveryType === ORDER_DELIVERY_TYPE.EXPRESS

export const costsTheSame = (one: DeliverySelection, other: DeliverySelection) =>
  one.deliveryType === other.deliveryType && String(one.addressInfo?.id) === String(other.addressInfo?.id)

/** What the buyer still has to give before the order can go out. */
export function missingForDelivery(delivery: DeliverySelection) {
  const { addressInfo, pickUpInfo, receiverName, receiverMobile } = delivery
  if (isExpress(delivery)) return addressInfo?.id ? undefined : '请选择收货地址'
  if (!pickUpInfo?.id) return '请选择自提门店地址'
  if (!receiverName || !receiverMobile) return '请填写联系人或联系人电话'
  if (!/^[\u4e00-\u9fa5\w]{2,16}$/.test(receiverName)) return '请填写您的真实姓名'
  return isValidMobile(receiverMobile) ? undefined : '请填写正确的手机号'
}
