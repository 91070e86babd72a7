import { getImageInfo } from '@/kit/media/image-info'
import type { MovieSeat } from '@/tamsel/api/movie'

/** In the legend's order. */
export const SEAT_LABELS = { available: '可选', sold: '已售', unavailable: '不可选', selected: '已选' }

export type SeatState = keyof typeof SEAT_LABELS

export const seatPicture = (name: SeatState | 'screen') => `/static/movie/seat/${name}.png`

/** While the hall is asked for: its seats are nothing but pictures, and would be invisible for a moment. */
export const fetchSeatPictures = () =>
  Promise.allSettled(
    [...(Object.keys(SEAT_LABELS) as SeatState[]), 'screen' as const].map(name => getImageInfo(seatPicture(name))),
  )

export function seatStateOf({ id, status }: MovieSeat, selectedIds: string[] = []): SeatState {
  if (selectedIds.includes(String(id))) return 'selected'
  if (status === 'AVAILABLE') return 'available'
  return status === 'SOLD' ? 'sold' : 'unavailable'
}
