// Reading works and the inspiration square. None of these shows an indicator or a toast.
import { withQuery } from '@/tamsel/helper/query'
import { currentTone, type Id, type PageQuery } from '@/tamsel/request'
import { JSON_CONTENT, readAi, withGivenQuery, withTruthyQuery } from './client'
import type { AiOrder, AiOrderPage } from './records'

interface WorkFilter {
  userId?: Id
  username?: string
  prompt?: string
  model?: string
  type?: string
}

/**
 * Returns a rejected promise instead of throwing, so members that are not async report a missing
 * id the same way as a failed request.
 */
const lacking = (words: string) => Promise.reject(new Error(words))

/** The token is read from storage at each call, so there is nothing to wait for yet. */
const whenSessionReady = () => Promise.resolve()

/**
 * `path` arrives with its query already attached, as in `withQuery('get', { id })`.
 */
const requestInspiration = <Data>(path: string, method = 'GET') =>
  readAi<Data>(`/ai/order/inspiration/${path}`, { method, fallback: '灵感内容加载失败', explains: true })

export const works = {
  /** A status word, or a record that holds one. */
  async getTaskStatus(task: WorkFilter & { taskId?: Id; createTime?: unknown } = {}) {
    const { taskId, userId, username, prompt, model, type, createTime } = task
    if (!taskId) return lacking('任务ID不能为空')
    // Only an array of exactly two entries counts as a period; `['a']` or a plain text gives
    // `false`.
    const period = Array.isArray(createTime) && createTime.length === 2 && createTime
    const query = { userId, username, prompt, model, type, createTime: period }
    // Encoding keeps a slash or question mark in the id from changing the route.
    const path = withTruthyQuery(`/ai/order/${encodeURIComponent(taskId)}/status`, query)
    const reading = { fallback: '获取状态失败', only0: true, explains: true }
    // A null answer becomes an empty text, so callers get a word or a record and never null.
    return (await readAi<string | AiOrder | null>(path, { ...reading, words: ['msg'] })) ?? ''
  },

  getResult: ({ taskId }: { taskId?: Id } = {}) =>
    taskId
      ? readAi<AiOrder | null>(withQuery('/ai/order/get-by-task-id', { taskId }), {
          header: { Accept: '*/*', ...JSON_CONTENT },
          fallback: '获取结果失败',
          explains: true,
        })
      : lacking('任务ID不能为空'),

  async getGenerateList(query: Partial<PageQuery> & WorkFilter & { status?: string } = {}) {
    // Taken before the await, while the caller's own turn is still running; after it, another tone
    // might be current. `alike` then runs the delayed request.
    const alike = currentTone()
    await whenSessionReady()
    // Only these keys are sent, so a new filter has to be added here and in the line below.
    const { pageNo, pageSize, userId, status, type, model, prompt, username } = query
    const path = withTruthyQuery('/ai/order/page', { pageNo, pageSize, userId, status, type, model, prompt, username })
    return alike(() => readAi<AiOrderPage>(path, { fallback: '获取记录失败', only0: true, explains: true }))
  },

  getGenerateDetail: (id: Id | undefined) =>
    id
      ? readAi<AiOrder | null>(withQuery('/ai/order/get', { id }), {
          fallback: '获取作品详情失败',
          only0: true,
          words: ['message'],
        })
      : lacking('缺少作品ID'),

  // The id is tested for truthiness: 0 and an empty text are refused too, before any request goes
  // out.
  deleteGenerateOrder: (id: Id | undefined) =>
    id
      ? readAi(withQuery('/ai/order/delete', { id }), { method: 'DELETE', fallback: '删除失败', explains: true })
      : lacking('订单ID不能为空'),

  // Null becomes an empty record, so settings can be looked up without a null check.
  getAiOrderConfig: async () =>
    (await readAi<object | null>('/ai/order/config', { fallback: '获取模型配置失败', only0: true, words: ['msg'] })) ??
    {},

  // The query is passed on whole, unlike in `getGenerateList`, so extra keys reach the helper as
  // well.
  getInspirationList: (query: Partial<PageQuery> & { type?: string; keyword?: string } = {}) =>
    requestInspiration<AiOrderPage>(withGivenQuery('page', query)),

  getInspirationDetail: (id: Id | undefined) =>
    id ? requestInspiration<AiOrder | null>(withQuery('get', { id })) : lacking('缺少灵感作品ID'),

  // One PUT serves both directions, and `published` says which.
  updateInspirationPublished: (id: Id | undefined, published: boolean) =>
    id ? requestInspiration(withQuery('publish', { id, published }), 'PUT') : lacking('缺少作品ID'),
}
