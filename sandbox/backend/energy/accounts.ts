// The book's energy assets as the activity lists them.
import type { EnergyAssetAccount } from '@/tamsel/api/energy/asset'
import { type Asset, amountOf } from '../assets/book'
import { defineArea } from '../core/area'

const ASSET_TYPES: [string, Asset][] = [
  ['COMPUTE', 'compute'],
  ['ELECTRICITY', 'electricity'],
  ['BATTERY', 'batteries'],
  ['QUANTUM_FRAGMENT', 'fragments'],
]

export default defineArea({
  operations: {
    /** What can be spent comes first: some readers take the first account of a type. */
    'GET /energy/asset/account/list': ({ world, member }) =>
      (['available', 'frozen'] as const).flatMap(bucket =>
        ASSET_TYPES.map(([assetType, asset]): EnergyAssetAccount => {
          const balance = amountOf(world, member, asset, bucket).toFixed()
          const availableAmount = bucket === 'available' ? balance : '0'
          return { assetType, balanceBucket: bucket.toUpperCase(), balance, availableAmount }
        }),
      ),
  },
})
