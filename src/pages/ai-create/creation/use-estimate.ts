import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import type { CapabilityEstimate } from '@/biz/studio/api'
import { buildComputePriceLabel, estimateComputeAmount } from '@/biz/studio/price'
import { useTimer } from '@/tamsel/composables/use-timer'
import { latestOnly } from '@/tamsel/helper/async'
import { askEstimate, scaledEstimate } from './estimate'
import { clampImageCount } from './form'
import { dialoguePairs } from './media-lists'
import type { FormState } from './use-creation-form'

const QUIET_MS = 250

const PRICED_FIELDS = [
  ...(['variant', 'aspectRatio', 'duration', 'resolution', 'imageCount', 'generateCopywriting', 'motionMode'] as const),
  ...(['voiceId', 'speed', 'volume', 'pitch', 'emotion'] as const),
]

/** The price of the form as it stands, asked a moment after the last change that can alter it. */
export function useEstimate({ form, rules }: FormState) {
  const estimateResult = shallowRef<CapabilityEstimate | null>()
  const estimating = ref(false)
  const timer = useTimer()
  const runs = latestOnly()
  let isOpen = true

  /** Never rejects. Resolves whether its answer still holds. */
  async function estimateCreationPrice() {
    timer.stop()
    const isLatest = runs.begin()
    estimating.value = true
    const answer = await askEstimate(rules.value, form).catch(error => {
      if (isLatest()) console.warn('[AI Create] 试算价格失败', error)
      return null
    })
    if (!isLatest()) return false
    estimateResult.value = answer
    estimating.value = false
    return true
  }

  /** An answer that is under way is for the form as it was. */
  function scheduleEstimate() {
    runs.cancel()
    estimating.value = true
    timer.after(QUIET_MS, estimateCreationPrice)
  }

  /** Asks at once, and again if the form changes meanwhile: the member is about to agree to this price. */
  async function settleEstimate() {
    while (isOpen && !(await estimateCreationPrice()));
  }

  function setImageCount(value: unknown) {
    const count = clampImageCount(value)
    if (estimateResult.value) estimateResult.value = scaledEstimate(estimateResult.value, count, form.imageCount)
    form.imageCount = count
  }

  const pricedPairs = () => rules.value.isDialogueFeature && JSON.stringify(dialoguePairs(form))
  watch([...PRICED_FIELDS.map(field => () => form[field]), pricedPairs], scheduleEstimate)
  watch(
    () => rules.value.selectedModel,
    () => {
      estimateResult.value = undefined
      scheduleEstimate()
    },
    { immediate: true },
  )
  onScopeDispose(() => {
    isOpen = false
    runs.cancel()
  })

  return {
    estimating,
    priceLabel: computed(() => buildComputePriceLabel(estimateResult.value)),
    estimatedCompute: computed(() => estimateComputeAmount(estimateResult.value)),
    scheduleEstimate,
    settleEstimate,
    setImageCount,
  }
}

export type Estimate = ReturnType<typeof useEstimate>
