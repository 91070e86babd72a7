import type { Member } from '../core/accounts'
import { defineArea } from '../core/area'

/** An amount of each thing that a member pays with. */
export interface Assets {
  /** Fen. */
  balance: number
  beans: number
  /** A decimal. */
  compute: string
}

export const assetsOf = ({ wallet, user }: Member): Assets => ({
  balance: wallet.balance,
  beans: user.earning.diamond,
  compute: user.energyAssets.computeAvailable,
})

export default defineArea({
  operations: {
    'GET /pay/wallet/get': ({ member }) => member.wallet,
  },
})
