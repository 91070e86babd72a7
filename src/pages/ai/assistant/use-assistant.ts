import { computed, ref, watch } from 'vue'
import type { AiChatConversation, AiChatModel } from '@/biz/api/chat'
import { onLoad, onShow, onUnload, usePage } from '@/kit/pages'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { useAction } from '@/tamsel/composables/use-action'
import { type Load, useLoad } from '@/tamsel/composables/use-load'
import { useVisit } from '@/tamsel/composables/use-visit'
import { errorText, isScriptError } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { getAccessToken, quietly } from '@/tamsel/request'
import { dropCreateIntent } from './cache'
import { chatAttachmentLimit } from './models'
import { isReplyRunning } from './running-replies'
import { useBalance } from './use-balance'
import { LateAnswer, useConversations } from './use-conversations'
import { useDraft } from './use-draft'
import { REPLY_ENDED, useExchange } from './use-exchange'
import { useModelChoice } from './use-model-choice'
import { useTaskCards } from './use-task-cards'
import { useTranscript } from './use-transcript'

const TEXT_FOR_PICTURES = '请分析这张图片。'

/** The request layer has already said why a request failed. */
function passOverFailedRequest(error: unknown) {
  if (isScriptError(error)) throw error
}

/** The assistant page without its screen: its start, its returns, and the way of a message. */
export function useAssistant() {
  const page = usePage()
  const choice = useModelChoice()
  const draft = useDraft(choice)
  const transcript = useTranscript(messages => tasks.startTaskPolls(messages))
  const tasks = useTaskCards(transcript)
  const chats = useConversations(choice, transcript)
  const { balance, checkAiTokenBalance } = useBalance(choice)
  const exchange = useExchange(transcript)
  const start = useLoad(loadEverything, { on: 'demand', refusal: 'failed' })
  const visit = useVisit(() => {})
  const hasMemberChanged = ref(false)
  /** Settles when the open conversation and its model stand. A message waits for that. */
  let changes: Promise<unknown> = Promise.resolve()
  let isGone = false

  const hasSomethingToSend = () => !!draft.text.trim() || draft.attachments.length > 0

  function awaitedBySend<Result>(change: Promise<Result>) {
    changes = Promise.allSettled([changes, change])
    return change
  }

  const change = (operation: Promise<unknown>) => awaitedBySend(operation).catch(passOverFailedRequest)

  async function loadConversations() {
    try {
      await chats.reloadConversationList()
      await chats.openLastConversation()
    } catch (error) {
      if (!(error instanceof LateAnswer)) toast(errorText(error, '聊天初始化失败'))
      throw error
    }
  }

  async function loadEverything() {
    await awaitedBySend(loadModels().then(loadMembersPart))
    return true
  }

  const loadModels = () =>
    choice.loadChatModels().catch(error => {
      console.warn('聊天模型加载失败', error)
      throw error
    })

  async function loadMembersPart() {
    if (isGone || !getAccessToken() || choice.offered.length === 0) return
    // Every show reads it too. No message waits for it here.
    if (balance.status === 'failed') void balance.reload()
    await loadConversations()
  }

  function refusalOfAttachments() {
    if (draft.attachments.some(({ type }) => type !== 'image')) return '对话仅支持文字和模型允许的图片'
    const isPictureRefused = draft.attachments.length > 0 && chatAttachmentLimit(choice.selected) === 0
    return isPictureRefused ? '当前模型未开启图片上传，请切换支持图片的模型' : ''
  }

  const { run: send, busy } = useAction(async () => {
    await changes
    if (isGone || !hasSomethingToSend()) return
    const refusal = refusalOfAttachments()
    if (refusal) return toast(refusal)
    if (draft.requireChatLogin('请先登录后发送')) return
    if (!choice.selected && !choice.selectFirst()) return toast('暂无可用对话模型，请稍后重试')
    const content = draft.text.trim() || TEXT_FOR_PICTURES
    const attachmentUrls = draft.attachments.map(({ url }) => url).filter(Boolean)
    if (!(await checkAiTokenBalance(content))) return

    await chats.prepareForMessage()
    const conversationId = transcript.conversationId.value
    if (!conversationId) return
    const { text, attachments } = draft
    const isHere = visit()
    draft.clear()
    const { useContext, useSearch } = choice.params
    const isAnswered = await exchange({ conversationId, content, attachmentUrls, useContext, useSearch })
    // Its session had ended, so nobody has taken the message. It waits for the login.
    if (!isAnswered && !getAccessToken() && isHere()) Object.assign(draft, { text, attachments })
    void quietly(balance.reload)
  })

  /** Also a message that was sent before the user left the page and came back. */
  const sending = computed(() => busy.value || isReplyRunning(transcript.conversationId.value))
  const canSendMessage = computed(
    () => hasSomethingToSend() && !sending.value && (!!choice.selectedId || choice.offered.length > 0),
  )

  async function sendAssistantMessage() {
    if (canSendMessage.value) await send().catch(passOverFailedRequest)
  }

  /** What the list waits for or has failed to get; nothing when it has its own to show. */
  const awaitedLoad = computed((): Load<unknown> | undefined => {
    if (start.status === 'loading' || (start.status !== 'ready' && !transcript.conversationId.value)) return start
    return transcript.isKnown.value || transcript.messages.value.length > 0 ? undefined : transcript.history
  })

  function catchUp() {
    const isIdle = transcript.conversationId.value && !sending.value
    return quietly(() => Promise.all([balance.reload(), isIdle && transcript.load()]))
  }

  async function begin() {
    await start.reload({ clear: true })
    if (!isGone) draft.restoreLoginDraft()
  }

  onLoad(begin)
  onShow(() => {
    dropCreateIntent()
    return catchUp()
  })
  onUnload(() => {
    isGone = true
    // What is being sent leaves the entry only when it goes out.
    if (busy.value && hasSomethingToSend()) draft.keep()
  })
  REPLY_ENDED.on(conversationId => transcript.isOnScreen(conversationId) && !sending.value && catchUp())

  onSignIn(() => {
    hasMemberChanged.value = true
  })
  // Not under the login page: it may open the assistant anew, and each of the two would make a first conversation.
  watch(
    () => hasMemberChanged.value && page.isShown,
    isDue => {
      if (!isDue) return
      hasMemberChanged.value = false
      // Whoever is back after a lapse goes on where they were.
      void (transcript.conversationId.value ? catchUp() : begin())
    },
  )

  /** A first load that is still under way would open the last conversation over the new one. */
  const { run: createConversation } = useAction(
    () => change(changes.then(() => (isGone ? undefined : chats.createConversation()))),
    { isDone: () => true },
  )

  return {
    choice,
    draft,
    transcript,
    tasks,
    balance,
    start,
    awaitedLoad,
    sending,
    canSendMessage,
    sendAssistantMessage,
    conversations: chats.conversations,
    createConversation: async () => {
      if (draft.requireChatLogin('请先登录后创建对话')) return
      await createConversation()
    },
    openConversation: (conversation: AiChatConversation) => change(chats.openConversation(conversation)),
    deleteConversation: (conversation: AiChatConversation) => change(chats.deleteConversation(conversation)),
    renameConversation: (conversation: AiChatConversation, name: string) =>
      change(chats.renameConversation(conversation, name)),
    selectChatModel(model: AiChatModel) {
      choice.select(model)
      return change(chats.saveConversationSettings())
    },
  }
}
