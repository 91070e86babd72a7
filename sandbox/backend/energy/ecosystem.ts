// The whole network's compute: the members of this world, and everybody else as round figures.
import Big from 'big.js'
import type { ComputeEcosystemOverview } from '@/tamsel/api/energy/ecosystem'
import { amountOf } from '../assets/book'
import { members } from '../core/accounts'
import { defineArea } from '../core/area'
import type { World } from '../core/world'

const CAP = Big(2_100_000_000)
const PRODUCED_AT_START = Big('684312907.4215')
const PRODUCED_PER_SECOND = Big('4.75')
const OF_OTHERS = { available: Big('251870344.08'), frozen: Big('38460215.5') }

const CAPACITY_TIERS = [
  { thresholdRatio: '0', capacityFactor: '1' },
  { thresholdRatio: '0.29', capacityFactor: '0.8' },
  { thresholdRatio: '0.45', capacityFactor: '0.64' },
  { thresholdRatio: '0.58', capacityFactor: '0.512' },
  { thresholdRatio: '0.75', capacityFactor: '0.4096' },
  { thresholdRatio: '0.9', capacityFactor: '0.32768' },
]

const networkCompute = (world: World, bucket: keyof typeof OF_OTHERS) =>
  members(world).reduce((sum, member) => sum.plus(amountOf(world, member, 'compute', bucket)), OF_OTHERS[bucket])

function overview(world: World): ComputeEcosystemOverview {
  const grown = PRODUCED_AT_START.plus(PRODUCED_PER_SECOND.times(Math.floor((world.now() - world.createdAt) / 1000)))
  const produced = grown.lt(CAP) ? grown : CAP
  const transferable = networkCompute(world, 'available')
  return {
    ecosystemTotalCompute: CAP.toFixed(),
    remainingProductiveCompute: CAP.minus(produced).toFixed(),
    networkProducedCompute: produced.toFixed(),
    networkSealedCompute: produced.minus(transferable).toFixed(),
    transferableCompute: transferable.toFixed(),
    frozenCompute: networkCompute(world, 'frozen').toFixed(),
    ecosystemProgress: produced.div(CAP).toFixed(8, Big.roundDown),
    capacityTiers: CAPACITY_TIERS,
  }
}

export default defineArea({
  operations: {
    'GET /energy/compute-ecosystem/overview': ({ world, member }) => member && overview(world),
  },
})
