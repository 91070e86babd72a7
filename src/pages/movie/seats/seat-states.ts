import type { MovieSeat } from '@/tamsel/api/movie'

/** In the legend's order. */
export const SEAT_LABELS = { available: '可选', sold: '已售', unavailable: '不可选', selected: '已选' }

export type SeatState = keyof typeof SEAT_LABELS

export const seatPicture = (name: SeatState | 'screen') => `/static/movie/seat/${name}.png`

export function seatStateOf({ id, status }: MovieSeat, selectedIds: string[] = []): SeatState {
  if (selectedIds.includes(String(id))) return 'selected'
  if (status === 'AVAILABLE') return 'available'
  return status === 'SOLD' ? 'sold' : 'unavailable'
}
