import { type Address, type AddressDraft, isDefaultAddress } from '@/tamsel/api/member/address'
import { type Rules, required, satisfying } from '@/tamsel/composables/use-form'
import { isValidMobile, textOf } from '@/tamsel/helper/text'

export interface AddressForm extends AddressDraft {
  /** Absent until the address has been saved. */
  id?: number
  areaName: string
}

export const ADDRESS_RULES: Rules<AddressForm> = {
  name: [required('请输入收货人姓名')],
  mobile: [required('请输入手机号'), satisfying(mobile => isValidMobile(mobile.trim()), '手机号码格式不正确')],
  areaName: [required('请选择您的位置')],
  detailAddress: [required('请输入详细地址')],
}

function wholeNumber(value: unknown) {
  const text = textOf(value)
  return text && Number.isSafeInteger(Number(text)) ? Number(text) : null
}

/** The form of a stored address; without one, an empty form. */
export function addressForm(address: Partial<Record<keyof Address, string | number | boolean>> = {}): AddressForm {
  const id = wholeNumber(address.id) ?? 0
  return {
    id: id > 0 ? id : undefined,
    name: textOf(address.name),
    mobile: textOf(address.mobile),
    areaId: wholeNumber(address.areaId),
    areaName: textOf(address.areaName),
    detailAddress: textOf(address.detailAddress),
    defaultStatus: isDefaultAddress(address),
  }
}

export const addressDraft = (form: AddressForm): AddressDraft => ({
  name: form.name.trim(),
  mobile: form.mobile.trim(),
  areaId: form.areaId,
  detailAddress: form.detailAddress.trim(),
  defaultStatus: form.defaultStatus,
})
