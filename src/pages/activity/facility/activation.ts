// What a tap on a facility leads to.
import Big from 'big.js'
import type { EnergyAssetAccount } from '@/tamsel/api/energy/asset'
import type { Answer } from '@/tamsel/request'
import { awaitsCheck, type FacilityCard, isFullyActivated, plainAmount, type VideoProgress } from './cards'
import { upper } from './kinds'

export const ELECTRICITY_PAGE = '/pages/activity/electricity'
export const COLLECTION_PAGE = '/pages/activity/compute-collection'

const CONDITIONS_OPEN = '请先完成设施激活条件'

/**
 * Looked up by the card's action once video cards are out of the way. An action that is not listed
 * here is no obstacle by itself.
 */
const OBSTACLES = new Map([
  ['COMPLETE_CONDITIONS', CONDITIONS_OPEN],
  ['WAIT_AUTO_ACTIVATION', '条件已完成，等待后台自动激活'],
  ['UNAVAILABLE', '当前暂不可激活'],
])

const ELECTRIC_TYPES = ['ELECTRICITY', 'ELECTRIC', 'POWER', 'POWER_CARD', 'ENERGY']
const COMPUTE_TYPES = ['COMPUTE', 'COMPUTE_POWER', 'COMPUTING_POWER']

export type ActivationStep =
  { to: 'nothing' | 'check' | 'seal' | 'activate' } | { to: 'tell'; text: string } | { to: 'acquire'; page: string }

/** Where a member gets what such a facility takes. */
export const inputAssetPage = (activationType: string) =>
  activationType === 'power' ? ELECTRICITY_PAGE : COLLECTION_PAGE

/** The facility service words some of its answers under `message`. */
export const wordsOf = (answer: Answer) => (answer && (answer.msg || Reflect.get(answer, 'message'))) || ''

/**
 * Takes the first account, in the order of the list, whose type is the wanted one or belongs to
 * the same family. No matching account counts as a balance of 0.
 */
function balanceFor({ activationType, inputAssetType }: FacilityCard, accounts: EnergyAssetAccount[]) {
  const wanted = upper(inputAssetType)
  const isElectric = activationType === 'power' || wanted.includes('ELECTRIC')
  // An empty wanted type is dropped, or it would match an account that has no type either.
  const accepted = [wanted, ...(isElectric ? ELECTRIC_TYPES : COMPUTE_TYPES)].filter(Boolean)
  // The first balance field that is present wins, even at 0: an availableAmount of 0 is not made
  // up for by a totalAmount of 5,000.
  const { availableAmount, availableBalance, balance, totalAmount, amount } =
    accounts.find(({ assetType, type, code }) => accepted.includes(upper(assetType || type || code))) ?? {}
  return plainAmount(availableAmount ?? availableBalance ?? balance ?? totalAmount ?? amount)
}

/**
 * An exact balance is enough. Big compares without rounding, so 999.999999999999999999 still falls
 * short of 1,000. When no positive input is asked for, the backend's action decides.
 */
function lacksInput(card: FacilityCard, accounts: EnergyAssetAccount[]) {
  const input = Big(plainAmount(card.inputAmount))
  return input.gt(0) ? input.gt(balanceFor(card, accounts)) : card.activationAction === 'ACQUIRE_INPUT_ASSET'
}

/**
 * The order of the checks matters: a full card does nothing whatever its action says, and an
 * obstacle is told before any balance is looked at.
 */
export function activationStep(
  card: FacilityCard,
  { videos, accounts }: { videos: VideoProgress; accounts: EnergyAssetAccount[] },
): ActivationStep {
  if (isFullyActivated(card)) return { to: 'nothing' }
  // Video cards leave before the obstacles are looked up, so WAIT_AUTO_ACTIVATION leads them to a
  // check and not to a message.
  if (card.activationType === 'video') return { to: awaitsCheck(card, videos) ? 'check' : 'nothing' }

  const obstacle = OBSTACLES.get(card.activationAction)
  if (obstacle) return { to: 'tell', text: card.unavailableReasonMessage || obstacle }

  const acquire = { to: 'acquire', page: inputAssetPage(card.activationType) } as const
  // There is nothing to activate without a code, so even a member with enough balance is sent to
  // the asset page.
  if (!card.facilityTypeCode) return acquire
  if (card.activationMode !== 'ASSET_INPUT') return { to: 'tell', text: CONDITIONS_OPEN }
  if (lacksInput(card, accounts)) return acquire
  return { to: card.activationType === 'compute' ? 'seal' : 'activate' }
}
