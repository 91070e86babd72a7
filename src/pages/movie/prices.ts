import type { MovieFen } from '@/tamsel/api/movie'
import { fenToYuan } from '@/tamsel/helper/money'

/** `null` and the empty text count as free; a price that is absent or no whole fen is none. */
export function priceFenOf({ priceFen }: { priceFen?: MovieFen }) {
  const fen = Number(priceFen)
  return Number.isSafeInteger(fen) && fen >= 0 ? fen : null
}

/** 1234 → "12.34"; a dash for what is no amount. */
export const movieFenText = (fen: MovieFen) =>
  fen === null || fen === '' || priceFenOf({ priceFen: fen }) === null ? '—' : fenToYuan(fen)
