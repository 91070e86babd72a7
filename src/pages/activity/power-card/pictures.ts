import { cellsTo, type Sprite } from '@/biz/energy/sprite'

export const electricityPicture = (name: string) => `/static/electricity/${name}.png`
export const ordersPicture = (name: string) => `/static/activity-orders/${name}.png`

export const BATTERY: Sprite = {
  picture: electricityPicture('battery-animation'),
  columns: 7,
  rows: 7,
  cells: cellsTo(48),
  frameMs: 150,
}

export const POWER_CARD: Sprite = {
  picture: electricityPicture('power-card'),
  columns: 6,
  rows: 5,
  cells: cellsTo(29),
  frameMs: 130,
}
