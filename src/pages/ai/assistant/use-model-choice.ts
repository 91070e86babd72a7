import { computed, reactive, ref, shallowRef } from 'vue'
import { type AiChatModel, ChatApi } from '@/biz/api/chat'
import { sameId } from '@/tamsel/helper/id'
import type { Id } from '@/tamsel/request'
import { type ChatParams, chatVendorKey, DEFAULT_PARAMS, offeredModels } from './models'

/** The offered models, the one that answers the next message, and its parameters. */
export function useModelChoice() {
  const offered = shallowRef<AiChatModel[]>([])
  /** A conversation or a login draft may name a model that is no longer offered. */
  const selectedId = ref<Id>()
  /** The vendor whose models the sheet lists. */
  const activeVendor = ref('')
  const params = reactive({ ...DEFAULT_PARAMS })

  const offeredWith = (id: Id | undefined) => offered.value.find(model => sameId(model.id, id))
  const selected = computed(() => offeredWith(selectedId.value))

  /** What is not given stays as it is. */
  function takeParams(given: { [Name in keyof ChatParams]?: ChatParams[Name] | null }) {
    params.temperature = given.temperature ?? params.temperature
    params.maxTokens = given.maxTokens ?? params.maxTokens
    params.useContext = given.useContext ?? params.useContext
    params.useSearch = given.useSearch ?? params.useSearch
  }

  function select(model: AiChatModel) {
    selectedId.value = model.id
    activeVendor.value = chatVendorKey(model)
    takeParams({ temperature: model.temperature, maxTokens: model.maxTokens })
  }

  /** False when none is offered. */
  function selectFirst() {
    const [first] = offered.value
    if (first) select(first)
    return !!first
  }

  async function loadChatModels() {
    offered.value = offeredModels(await ChatApi.getChatModelSimpleList())
    selectFirst()
  }

  return reactive({
    offered,
    selectedId,
    selected,
    activeVendor,
    params,
    offeredWith,
    takeParams,
    select,
    selectFirst,
    loadChatModels,
  })
}

export type ModelChoice = ReturnType<typeof useModelChoice>
