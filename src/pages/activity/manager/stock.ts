import { ungrouped } from '@/biz/energy/figures'
import { formatDecimal } from '@/tamsel/api/energy/helpers'
import type { PowerCardSpecFields, PowerCardStock, StoreManagerAccount } from '@/tamsel/api/energy/store-manager'
import type { Decimal } from '@/tamsel/api/values'
import { satisfying } from '@/tamsel/composables/use-form'
import { amountOf, whole } from '@/tamsel/helper/number'
import { textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'

export interface PowerCardSpec {
  id?: Id
  powerAmountPerCard?: Decimal
}

export function pickPowerCardSpec(record: PowerCardSpecFields): PowerCardSpec {
  const nested =
    record.powerCardSpecification ??
    record.currentPowerCardSpec ??
    record.currentSpec ??
    record.powerCardSpec ??
    record.specVersion ??
    record.spec
  const ownId = record.currentSpecVersionId ?? record.powerCardSpecVersionId ?? record.specVersionId
  const ownPower = record.currentPowerAmountPerCard ?? record.powerAmountPerCard ?? record.powerAmountPerCardSnapshot
  return {
    id: ownId ?? nested?.id ?? nested?.specVersionId,
    powerAmountPerCard: ownPower ?? nested?.powerAmountPerCard ?? nested?.powerAmount,
  }
}

export const firstSpecOf = (records: PowerCardSpecFields[]) => records.map(pickPowerCardSpec).find(({ id }) => id) ?? {}

/** Nothing when neither the record nor the entries could say. */
export const availableStock = (
  { powerCardAvailableQuantity }: Partial<StoreManagerAccount>,
  entries: PowerCardStock[] | undefined,
) =>
  textOf(powerCardAvailableQuantity)
    ? whole(powerCardAvailableQuantity)
    : entries?.reduce((sum, entry) => sum + whole(entry.availableQuantity ?? entry.quantity), 0)

/** A typed number of cards; 0 for what is no whole number. */
export function cardCount(typed: string) {
  const count = /^\d+$/.test(typed.trim()) ? Number(typed) : 0
  return Number.isSafeInteger(count) ? count : 0
}

/** For a field that asks how many cards. */
export const cardCountRule = (complaint: string) => [satisfying((typed: string) => cardCount(typed) > 0, complaint)]

/** Without separators, as it is typed into a bank transfer: "199.90", "3" → "599.7" */
export const payableText = (price: Decimal | undefined, typed: string) =>
  amountOf(ungrouped(price)).times(cardCount(typed)).toFixed()

export const figureText = (figure: Decimal | undefined) => (textOf(figure) ? formatDecimal(figure) : '--')
