import { computed, shallowReactive } from 'vue'
import { type CreatedOrder, ThirdPartyApi } from '@/biz/studio/api'
import { type DialoguePair, dialoguePairs } from './media-lists'
import { buildCapabilityOrderRequest, submitOwnOrder } from './order'
import type { FormState } from './use-creation-form'

const keyOf = ({ image, audio }: DialoguePair) => `${image} ${audio}`

/** Sends the form's orders. A dialogue pair that the backend has accepted is paid for, and is never sent again. */
export function useOrders({ form, rules }: FormState) {
  const accepted = shallowReactive(new Map<string, CreatedOrder>())
  const pairs = computed(() => (rules.value.isDialogueFeature ? dialoguePairs(form) : []))
  const unsentPairs = computed(() => pairs.value.filter(pair => !accepted.has(keyOf(pair))))

  const submit = (pair?: DialoguePair) =>
    ThirdPartyApi.submitCapabilityOrder(buildCapabilityOrderRequest(rules.value, form, pair))

  /** Resolves the backend's answer to each order. */
  async function placeOrders() {
    if (!rules.value.hasCapability) return [await submitOwnOrder(rules.value, form)]
    if (!rules.value.isDialogueFeature) return [await submit()]
    for (const pair of unsentPairs.value) accepted.set(keyOf(pair), await submit(pair))
    return pairs.value.map(pair => accepted.get(keyOf(pair)))
  }

  return { unsentPairs, placeOrders }
}

export type Orders = ReturnType<typeof useOrders>
