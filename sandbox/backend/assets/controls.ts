import Big from 'big.js'
import type { Id } from '@/tamsel/request'
import { memberNamed } from '../core/accounts'
import { defineArea } from '../core/area'
import { assetsOf } from '../pay/wallet'
import { ALL_ASSETS, type Amounts, type Asset, amountOf, ledgerOf, move } from './book'

interface Named {
  memberId?: Id
}

export default defineArea({
  controls: {
    /** Sets the available amounts that are given, of any asset, and tells those that a member pays with. */
    assets(world, { memberId, ...wanted }: Amounts & Named) {
      const member = memberNamed(world, memberId)
      const differences = ALL_ASSETS.map(asset => {
        const held = amountOf(world, member, asset)
        return [asset, Big(wanted[asset] ?? held).minus(held)]
      })
      move(world, member, { available: Object.fromEntries(differences) }, { bizType: 'ADJUSTMENT', name: '后台调整' })
      return assetsOf(member)
    },

    /** Tells what a member holds of one asset, and the rows of what is available. */
    ledger(world, { memberId, asset }: Named & { asset: Asset }) {
      const member = memberNamed(world, memberId)
      return {
        available: amountOf(world, member, asset).toFixed(),
        frozen: amountOf(world, member, asset, 'frozen').toFixed(),
        rows: ledgerOf(world, member, asset),
      }
    },
  },
})
