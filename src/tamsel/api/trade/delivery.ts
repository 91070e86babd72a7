/*
 * Reads couriers and pickup stores with GET requests: both lists go through `requestList`, while a
 * single store goes through `request` and may come back as null.
 */
import { type Id, request, requestList } from '@/tamsel/request'

export interface Courier {
  id: Id
  name: string
}

export interface PickupStore {
  id: Id
  name: string
  logo: string
  phone: string
  areaName: string
  detailAddress: string
  /**
   * Either coordinate can be absent or arrive as text, so check and convert it before calculating.
   */
  latitude?: number | string
  longitude?: number | string
  /** Kilometres from the position that was sent. */
  distance?: number
  openingTime: string
  closingTime: string
}

export const getDeliveryExpressList = () => requestList<Courier>({ url: '/trade/delivery/express/list', method: 'GET' })

export const getDeliveryPickUpStore = (id: Id) =>
  request<PickupStore | null>({ url: '/trade/delivery/pick-up-store/get', method: 'GET', params: { id } })

/** A caller without a position sends 0 and 0. */
export const getDeliveryPickUpStoreList = (params: { latitude: number; longitude: number }) =>
  requestList<PickupStore>({ url: '/trade/delivery/pick-up-store/list', method: 'GET', params })
