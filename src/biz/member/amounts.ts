import { fenToYuan } from '@/tamsel/helper/money'

export const MASK = '*****'

/** A movement of money; 0 counts as income: "+0.00", "-12.50". */
export const signedYuan = (fen: number) => `${fen >= 0 ? '+' : ''}${fenToYuan(fen)}`

export const maskedYuan = (fen: number | undefined, isShown: boolean, mask = MASK) => (isShown ? fenToYuan(fen) : mask)
