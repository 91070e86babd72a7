import { go } from '@/tamsel/router'

export const COMMISSION_WALLET_PAGE = '/pages/commission/wallet'

/** The wallet's query `type` that opens it on its withdrawals. */
export const WITHDRAWALS_VIEW = '2'

export const goToWithdrawals = () => go(COMMISSION_WALLET_PAGE, { type: WITHDRAWALS_VIEW })
