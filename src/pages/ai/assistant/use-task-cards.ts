/*
 * Ties the assistant's task messages to their polls and to the works behind them. Poll answers
 * come in through updateTaskCard and are written to whichever conversation holds the card, on the
 * screen or in its cache. Deleting a failed task goes the other way: first the backend, then the
 * card, its poll and its binding.
 */
import { ThirdPartyApi } from '@/biz/studio/api'
import { regenerateWork } from '@/biz/studio/regenerate'
import { deleteWork } from '@/biz/studio/work-list'
import { showModal } from '@/kit/messages'
import { usePage } from '@/kit/pages'
import { useAction } from '@/tamsel/composables/use-action'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { conversationOfTask, unbindTask } from './cache'
import { type AssistantMessage, withChanges } from './messages'
import { taskRecordKey, taskTypeLabel, workOfCard } from './task-cards'
import { useTaskPolls } from './use-task-polls'
import type { Transcript } from './use-transcript'

/** Keeps the cards of running tasks up to date, and does what a card offers. */
export function useTaskCards(transcript: Transcript) {
  const page = usePage()
  const { startTaskPolls, stopTaskPoll } = useTaskPolls(updateTaskCard)

  function updateTaskCard(taskId: string, changes: Partial<AssistantMessage>) {
    const isItsCard = (message: AssistantMessage) => message.type === 'task' && message.taskId === taskId
    const isShown = transcript.messages.value.some(isItsCard)
    // A card that is not in the open list belongs to another conversation, which is looked up by
    // the task's id.
    transcript.edit(isShown ? transcript.conversationId.value : conversationOfTask(taskId), list =>
      list.map(message => (isItsCard(message) ? withChanges(message, changes) : message)),
    )
    if (isShown) transcript.scrollToBottom()
  }

  // Needs a card with a record key, as two missing keys would compare equal. deleteFailedTask
  // checks that first.
  function removeTaskCard(card: AssistantMessage, conversationId = transcript.conversationId.value) {
    const isSameWork = (other: AssistantMessage) =>
      other.type === 'task' &&
      (taskRecordKey(other) === taskRecordKey(card) || (!!card.taskId && other.taskId === card.taskId))
    transcript.edit(conversationId, list => list.filter(message => !isSameWork(message)))
    if (!card.taskId) return
    stopTaskPoll(card.taskId)
    unbindTask(card.taskId)
  }

  const { run: deleteFailedTask } = useAction(async (card: AssistantMessage) => {
    const key = taskRecordKey(card)
    if (!key) return toast('缺少订单号，暂不能删除')
    // Kept before the question opens, so the card is removed from its own conversation even if
    // another is open by the answer.
    const conversationId = transcript.conversationId.value
    const { confirm } = await showModal({
      title: '删除失败任务',
      content: `确定删除「${taskTypeLabel(card.taskType)}」这条失败记录吗？`,
      confirmText: '删除',
      destructive: true,
    })
    if (!confirm) return
    try {
      await deleteWork(key)
      removeTaskCard(card, conversationId)
      toast('已删除')
    } catch (error) {
      toast(errorText(error, '删除失败'))
    }
  })

  async function workToRepeat(card: AssistantMessage, inputText: string) {
    try {
      if (card.recordId) return (await ThirdPartyApi.getGenerateDetail(card.recordId)) ?? { ...card }
    } catch (error) {
      console.warn('获取作品详情失败，使用当前任务回填', error)
    }
    // Reached when the card has no recordId or its detail could not be read.
    return workOfCard(card, inputText)
  }

  const { run: regenerateTask } = useAction(async (card: AssistantMessage, inputText: string) => {
    const work = await workToRepeat(card, inputText)
    // The detail may take a while. If another page covers this one by then, nothing is opened over
    // it.
    if (page.isTop) regenerateWork(work)
  })

  return { startTaskPolls, deleteFailedTask, regenerateTask }
}
