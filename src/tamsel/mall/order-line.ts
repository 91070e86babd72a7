import type { LineProperty } from '@/tamsel/api/trade/order'

/** Which SKU a line holds: "云雾白 标准版". */
export const specText = ({ properties }: { properties?: LineProperty[] | null }) =>
  properties?.map(({ valueName }) => valueName).join(' ')
