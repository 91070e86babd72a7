import { computed, reactive, ref } from 'vue'
import type { CreationDraft, CreationEntry } from './entry'
import { describeFeature } from './feature-config'
import { draftFill, draftModelKey, fittingDraft, queryFill, shopProductFill } from './fills'
import { type CreationForm, modelDefaults, newCreationForm } from './form'
import { creationRules } from './rules'

/** The form, and the rules that follow from what is chosen in it. */
export function useCreationForm(entry: CreationEntry, handed?: CreationDraft) {
  const feature = describeFeature(entry)
  const selectedModelKey = ref(feature.availableModels[0]?.key ?? '')
  const form = reactive(newCreationForm(creationRules(feature)))
  const rules = computed(() => creationRules(feature, { modelKey: selectedModelKey.value, variant: form.variant }))

  const fill = (values: Partial<CreationForm>) => void Object.assign(form, values)

  function selectModelOption(key: string) {
    if (key === selectedModelKey.value || !feature.availableModels.some(model => model.key === key)) return
    selectedModelKey.value = key
    fill(modelDefaults(rules.value, { isSwitch: true }))
  }

  function applyQuery() {
    fill(queryFill(rules.value))
    fill(shopProductFill(rules.value))
  }

  /** The draft's model is chosen without its defaults: the draft has values of its own. */
  function applyRegenerateDraft() {
    const draft = handed && fittingDraft(entry, handed)
    if (!draft) return
    selectedModelKey.value = draftModelKey(feature, draft) ?? selectedModelKey.value
    fill(draftFill(rules.value, draft))
  }

  return { form, rules, fill, selectModelOption, applyQuery, applyRegenerateDraft }
}

export type FormState = Pick<ReturnType<typeof useCreationForm>, 'form' | 'rules' | 'fill'>
