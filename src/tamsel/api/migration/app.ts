import { type Id, request } from '@/tamsel/request'

export const LIVE_STATUS = { LIVE: 101, NOT_STARTED: 102, ENDED: 103 } as const

export interface LiveRoom {
  id: Id
  roomid: Id
  status: number
  name: string
  /** The cover picture. */
  feeds_img: string
  anchor_name: string
}

/** The live rooms of the operator's mini program. */
export const mplive = {
  getRoomList: (ids: readonly Id[]) =>
    request<LiveRoom[]>({ url: 'app/mplive/getRoomList', params: { ids: ids.join(',') } }),

  getMpLink: () => request<string>({ url: 'app/mplive/getMpLink' }),
}
