import { fenToYuan } from '@/tamsel/helper/money'

const MASK = '*****'

/** A movement of money; 0 counts as income: "+0.00", "-12.50". */
export const signedYuan = (fen: number) => `${fen >= 0 ? '+' : ''}${fenToYuan(fen)}`

/** An amount that has not come is unknown, which is not the same as 0. */
export const amountText = (fen: number | undefined) => (fen === undefined ? '--' : fenToYuan(fen))

export const maskedYuan = (fen: number | undefined, isShown: boolean, mask = MASK) => (isShown ? amountText(fen) : mask)
