import { fenToYuan } from '@/tamsel/helper/money'

/** A movement of money; 0 counts as income: "+0.00", "-12.50". */
export const signedYuan = (fen: number) => `${fen >= 0 ? '+' : ''}${fenToYuan(fen)}`

export const maskedYuan = (fen: number | undefined, isShown: boolean, mask = '*****') =>
  isShown ? fenToYuan(fen) : mask
