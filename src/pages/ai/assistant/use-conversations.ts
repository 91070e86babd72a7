import { shallowRef } from 'vue'
import { type AiChatConversation, ChatApi } from '@/biz/api/chat'
import { useVisit } from '@/tamsel/composables/use-visit'
import { singleFlight } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import type { Id } from '@/tamsel/request'
import { forgetConversationCache, lastConversationId, rememberLastConversation } from './cache'
import { listedConversations, NEW_CONVERSATION_TITLE } from './conversations'
import { initialSettings, updatedSettings } from './models'
import type { ModelChoice } from './use-model-choice'
import type { Transcript } from './use-transcript'

/** An answer for a page that has closed, or for a member who has left. It is nothing to tell the user. */
export class LateAnswer extends Error {}

/** The member's conversations. An operation stops at the request that fails or comes too late, and rejects. */
export function useConversations(choice: ModelChoice, transcript: Transcript) {
  const { conversationId: openId } = transcript
  const conversations = shallowRef<AiChatConversation[]>([])
  const visit = useVisit(() => {
    conversations.value = []
    transcript.turnTo(undefined)
  })

  const listedWith = (id: Id | undefined) => conversations.value.find(listed => sameId(listed.id, id))
  const firstUsable = () =>
    conversations.value.find(({ modelId }) => choice.offeredWith(modelId)) ?? conversations.value[0]

  async function inTime<Data>(call: Promise<Data>) {
    const isHere = visit()
    const data = await call
    if (!isHere()) throw new LateAnswer()
    return data
  }

  async function reloadConversationList() {
    conversations.value = listedConversations(await inTime(ChatApi.getChatConversationList()))
  }

  async function update(id: Id, { title, modelId = choice.selectedId }: Omit<AiChatConversation, 'id'> = {}) {
    await inTime(ChatApi.updateChatConversation({ id, title, modelId, ...updatedSettings(choice.params) }))
    await reloadConversationList()
  }

  async function saveConversationSettings() {
    if (openId.value) await update(openId.value)
  }

  /** Moves the open conversation off a model that has been withdrawn. */
  async function ensureConversationModel() {
    if (!openId.value || choice.selected) return
    if (!choice.selectFirst()) return toast('暂无可用模型')
    await update(openId.value, { title: listedWith(openId.value)?.title })
    toast('已切换到可用模型')
  }

  const createConversation = singleFlight(async () => {
    if (!choice.selectedId) return toast('请先选择模型')
    const settings = { modelId: choice.selectedId, title: NEW_CONVERSATION_TITLE, ...initialSettings(choice.params) }
    const id = await inTime(ChatApi.createChatConversation(settings))
    transcript.turnTo(id, { isNew: true })
    rememberLastConversation(id)
    await reloadConversationList()
  })

  /** Resolves when the conversation can be written to. Its messages may still be on their way. */
  async function openConversation({ id, modelId }: AiChatConversation) {
    transcript.turnTo(id)
    rememberLastConversation(id)
    void transcript.load()
    choice.selectedId = modelId || choice.selectedId
    await ensureConversationModel()
  }

  async function openOrCreate(conversation: AiChatConversation | undefined) {
    if (conversation) await openConversation(conversation)
    else if (choice.selectedId) await createConversation()
  }

  const openLastConversation = () => openOrCreate(listedWith(lastConversationId()) ?? firstUsable())

  /**
   * The backend answers with the model that the conversation has, so that must be the one on screen, whose price has
   * been checked. They differ after a login draft, and after a choice that could not be saved.
   */
  async function prepareForMessage() {
    if (!openId.value) return createConversation()
    const stored = listedWith(openId.value)
    if (stored && !sameId(stored.modelId, choice.selectedId)) await saveConversationSettings()
  }

  async function deleteConversation({ id }: AiChatConversation) {
    try {
      await ChatApi.deleteChatConversation(id)
    } catch (error) {
      // Only the answer may have been lost.
      await reloadConversationList()
      if (listedWith(id)) throw error
    }
    // It is gone, whether or not the list can be read again.
    const wasOpen = sameId(id, openId.value)
    if (wasOpen) transcript.turnTo(undefined)
    conversations.value = conversations.value.filter(listed => !sameId(listed.id, id))
    forgetConversationCache(id)
    await reloadConversationList()
    if (wasOpen && !openId.value) await openOrCreate(firstUsable())
    toast('已删除')
  }

  async function renameConversation({ id, modelId }: AiChatConversation, entered: string) {
    const title = entered.trim()
    if (!title) return toast('名称不能为空')
    await update(id, { title, modelId: modelId || undefined })
    toast('已重命名')
  }

  return {
    conversations,
    reloadConversationList,
    openLastConversation,
    openConversation,
    createConversation,
    deleteConversation,
    renameConversation,
    saveConversationSettings,
    prepareForMessage,
  }
}
