/*
 * Asks the backend about each running task every five seconds and turns the answers into card
 * changes. A poll ends itself with its last report, and all of them stop on a member change or
 * when the scope is disposed. The map of polls by task id keeps a task from being polled twice.
 */
import { onScopeDispose } from 'vue'
import { ThirdPartyApi } from '@/biz/studio/api'
import { onMemberChange } from '@/tamsel/composables/on-member-change'
import { errorText } from '@/tamsel/helper/error'
import { createPoller } from '@/tamsel/helper/poller'
import type { AssistantMessage } from './messages'
import { completedTask, failedTask, isTaskRunning, normalizeTaskStatus, taskStatusText } from './task-cards'

/**
 * An empty report leaves the card as it is and lets the poll go on.
 */
interface Report {
  changes?: Partial<AssistantMessage>
  isLast?: boolean
}

const TICK_MS = 5000
/**
 * At one tick in five seconds this is about five minutes.
 */
const MOST_TICKS = 60
const FORGIVEN_TICKS = 2

const LEFT_TO_WORKS_PAGE = {
  status: 'processing',
  statusText: '仍在生成',
  progress: 96,
  errorReason: '任务生成时间较长，已停止自动轮询，可到我的作品查看最新结果。',
} as const

/** The backend tells no figure, so the bar moves by the clock: 19, 26, 33 … 92. */
const progressAt = (tick: number) => Math.min(92, 12 + 7 * tick)

async function askAbout(taskId: string, type: string, tick: number): Promise<Report> {
  const answer = await ThirdPartyApi.getTaskStatus({ taskId, type })
  const status = normalizeTaskStatus(answer)
  if (status === 'completed') {
    // If this read fails, the error goes to unanswered like one from the status call.
    return { changes: completedTask((await ThirdPartyApi.getResult({ taskId })) ?? {}), isLast: true }
  }
  if (status === 'failed') {
    // Caught here, so a task known to have failed is shown as failed even without its details.
    const result = await ThirdPartyApi.getResult({ taskId }).catch(error => ({
      errorMessage: errorText(error, '结果详情查询失败'),
    }))
    return { changes: failedTask(result, answer), isLast: true }
  }
  if (tick >= MOST_TICKS) return { changes: LEFT_TO_WORKS_PAGE, isLast: true }
  return { changes: { status, statusText: taskStatusText(status), progress: progressAt(tick), errorReason: '' } }
}

function unanswered(error: unknown, tick: number): Report {
  // Counts ticks since the start, not errors: one on tick 2 is passed over, one on tick 3 ends the
  // poll with the bar at 33.
  if (tick <= FORGIVEN_TICKS) return {}
  const errorReason = errorText(error, '任务状态查询失败，但不代表生成失败，可到我的作品查看最新结果。')
  return {
    changes: { status: 'processing', statusText: '查询暂时中断', progress: progressAt(tick), errorReason },
    isLast: true,
  }
}

/**
 * One poll for each running task. They go on under a covering page and in another conversation, and end with the page
 * or the session.
 */
export function useTaskPolls(updateTaskCard: (taskId: string, changes: Partial<AssistantMessage>) => void) {
  const polls = new Map<string, { stop(): void }>()

  function stopTaskPoll(taskId: string) {
    polls.get(taskId)?.stop()
    polls.delete(taskId)
  }

  function pollTaskCard(taskId: string, taskType: string) {
    let tick = 0
    const poller = createPoller(() => askAbout(taskId, taskType, ++tick).catch(error => unanswered(error, tick)), {
      everyMs: TICK_MS,
      onAnswer({ changes, isLast }) {
        // Stopped before the card changes, so the task is free to be polled again.
        if (isLast) stopTaskPoll(taskId)
        if (changes) updateTaskCard(taskId, changes)
      },
    })
    polls.set(taskId, poller)
    poller.start()
  }

  function startTaskPolls(messages: AssistantMessage[]) {
    for (const { taskId, taskType } of messages.filter(isTaskRunning)) {
      if (taskId && !polls.has(taskId)) pollTaskCard(taskId, taskType || 'video')
    }
  }

  const stopAll = () => [...polls.keys()].forEach(stopTaskPoll)

  onMemberChange(stopAll)
  onScopeDispose(stopAll)

  return { startTaskPolls, stopTaskPoll }
}
