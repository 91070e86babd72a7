/*
 * Checks how an order becomes a task card and how polling then changes that card. The table passes
 * partial orders to taskCardFromOrder. The poll tests mount useTaskPolls in a page, let it write
 * its changes into one shared card and move a fake clock in steps of five seconds, so an answer
 * has to be set before the tick that asks for it.
 */
import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { type AiOrder, ThirdPartyApi } from '@/biz/studio/api'
import { useUserStore } from '@/tamsel/stores/user'
import type { AssistantMessage } from './messages'
import { taskCardFromOrder } from './task-cards'
import { useTaskPolls } from './use-task-polls'

const backend = useStandIn()

const NO_REASON = '服务暂未返回失败原因，请到我的作品查看详情。'

test.each<[AiOrder, Partial<AssistantMessage>]>([
  [
    { status: 'SUCCEED', type: 'video', videoUrl: 'a.mp4', computeAmount: '0' },
    { statusText: '已完成', progress: 100, resultVideo: 'a.mp4', resultImages: [], amountText: '0.00算力' },
  ],
  [
    { status: 'queued', videoUrl: 'a.mp4', computeAmount: '', price: 3 },
    { statusText: '排队中', progress: 8, resultVideo: '', amountText: '', taskId: '5', prompt: '创作任务' },
  ],
  [
    { status: 'failed', resultDetail: { message: '超时' } as object },
    { statusText: '生成失败', errorReason: '超时' },
  ],
  [{ status: 'failed', errMsg: 'content_policy_violation' }, { errorReason: '内容安全校验未通过' }],
  [{ status: 'cancelled', prompt: '猫' }, { errorReason: NO_REASON }],
  [
    { type: 'tvc', prompt: '模仿这个动作' },
    { taskType: 'motion', statusText: '生成中' },
  ],
  [{ type: 'tvc' }, { taskType: 'video' }],
])('the card of %o', (work, expected) => {
  // The id stands in where a row names no other, hence taskId "5" in the queued row. Only the
  // fields a row lists are compared.
  expect(taskCardFromOrder({ id: 5, ...work })).toMatchObject(expected)
})

describe('a poll', () => {
  function polled() {
    vi.useFakeTimers()
    onTestFinished(() => void vi.useRealTimers().restoreAllMocks())
    const card: AssistantMessage = { type: 'task', taskId: 't', status: 'pending', progress: 8 }
    const { result, close } = inPage(() => useTaskPolls((_, changes) => Object.assign(card, changes)))
    // The card goes in twice, so the 60 calls counted below also show that one task id gets one
    // poll.
    result.startTaskPolls([card, card])
    return {
      card,
      close,
      status: vi.spyOn(ThirdPartyApi, 'getTaskStatus').mockResolvedValue('queued'),
      result: vi.spyOn(ThirdPartyApi, 'getResult'),
      ticks: (count: number) => vi.advanceTimersByTimeAsync(count * 5000),
    }
  }

  test('moves the bar by the clock, and gives up after five minutes', async () => {
    const { card, ticks, status } = polled()
    await ticks(1)
    expect(card).toMatchObject({ statusText: '排队中', progress: 19 })
    await ticks(58)
    expect(card.progress).toBe(92)
    // By now 64 ticks, or 320 s, have passed, yet the status was asked 60 times: 60 × 5 s are the
    // five minutes.
    await ticks(5)
    expect(card).toMatchObject({ statusText: '仍在生成', progress: 96 })
    expect(status).toHaveBeenCalledTimes(60)
  })

  test('passes over two failures, and ends at the third', async () => {
    const { card, ticks, status } = polled()
    status.mockRejectedValue(new Error('网络错误'))
    await ticks(2)
    expect(card).toMatchObject({ status: 'pending', progress: 8 })
    await ticks(1)
    // Answers are good again from here, but the third failure has ended the poll, so the card
    // keeps its error.
    status.mockResolvedValue('running')
    await ticks(2)
    expect(card).toMatchObject({ statusText: '查询暂时中断', errorReason: '网络错误' })
  })

  test.each([
    [() => Promise.reject(new TypeError()), '结果详情查询失败'],
    [async () => ({ id: 5, prompt: '猫' }), NO_REASON],
  ])('of a failed task finds a reason: %#', async (answer, errorReason) => {
    const { card, ticks, status, result } = polled()
    // The word sits under data, where normalizeTaskStatus looks when the record has no status of
    // its own.
    status.mockResolvedValue({ data: { status: 'FAIL' } as object })
    result.mockImplementation(answer)
    await ticks(1)
    expect(card).toMatchObject({ statusText: '生成失败', errorReason })
  })

  test('ends with the session', async () => {
    await backend.signIn()
    const { ticks, status } = polled()
    useUserStore().logout()
    await ticks(2)
    expect(status).not.toHaveBeenCalled()
  })

  test('writes nothing that is answered after its page has closed', async () => {
    const { card, ticks, status, close } = polled()
    // Asked at 5 s and answered at 6 s, so the page closes while the answer is still on its way.
    status.mockImplementation(() => new Promise(resolve => setTimeout(resolve, 1000, 'running')))
    await ticks(1)
    close()
    await ticks(3)
    expect(card.status).toBe('pending')
  })
})
