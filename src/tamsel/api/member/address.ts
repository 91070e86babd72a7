import { success } from '@/tamsel/api/options'
import { type Id, request, requestList } from '@/tamsel/request'

export interface Address {
  id: number
  name: string
  mobile: string
  /** The district, the third level of the region tree. */
  areaId: number
  /** Province, city and district, joined by single blanks. */
  areaName: string
  detailAddress: string
  /** Read it through `isDefaultAddress`: "false" and "0" are texts too. */
  defaultStatus?: boolean | number | string
}

/** What is saved. The backend derives `areaName` from `areaId`. */
export interface AddressDraft extends Pick<Address, 'name' | 'mobile' | 'detailAddress'> {
  areaId: number | null
  defaultStatus: boolean
}

export const isDefaultAddress = ({ defaultStatus }: Pick<Address, 'defaultStatus'>) =>
  ['true', '1'].includes(String(defaultStatus))

export const getAddressList = () => requestList<Address>({ url: '/member/address/list' })

export const getAddress = (id: Id) => request<Address>({ url: '/member/address/get', params: { id } })

/** Answers the new address's id. */
export const createAddress = (data: AddressDraft) =>
  request<number>({ url: '/member/address/create', method: 'POST', data, custom: success('保存成功') })

export const updateAddress = (data: AddressDraft & Pick<Address, 'id'>) =>
  request<boolean>({ url: '/member/address/update', method: 'PUT', data, custom: success('更新成功') })

export const deleteAddress = (id: Id) =>
  request<boolean>({ url: '/member/address/delete', method: 'DELETE', params: { id } })
