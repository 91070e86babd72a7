// What the operator's shopping mini program and the WeChat shop hand over to the creation page.
import { KitError } from '@/kit/error'
import { showToast, whileLoading } from '@/kit/messages'
import type { Id } from '@/tamsel/request'
import {
  aiRequestErrorText,
  answerError,
  askAi,
  isGranted,
  JSON_CONTENT,
  LOGIN_REQUIRED,
  readAi,
  withGivenQuery,
  wordsOf,
} from './client'
import type { PosterTaskHandoff, PosterTaskOrder, PosterTaskReport, WxShopProduct } from './records'

/**
 * A given header replaces `askAi`'s default instead of adding to it, hence the repeated `Accept`.
 */
const header = { Accept: '*/*', ...JSON_CONTENT }
const tell = (words: string) => showToast(words, { duration: 2200 })

/** Toasts every failure but a missing login, after which the caller wants to come back to its task. */
async function requestWxShopTask(path: string, method: 'GET' | 'POST', params: object, loadingTitle?: string) {
  const address = `/member/wx-shop-task/${path}`
  const ask = () =>
    method === 'GET'
      ? askAi(withGivenQuery(address, params), { header })
      : askAi(address, { method, header, body: params })
  // The page is blocked only when a loading title is passed, which here is the generation of a
  // task's content.
  const answer = await (loadingTitle ? whileLoading(loadingTitle, ask) : ask()).catch((failure: unknown) => {
    // Failures of other kinds are passed on without a toast.
    if (failure instanceof KitError) tell(aiRequestErrorText(failure, '请求失败'))
    throw failure
  })
  // The 401 may be the HTTP status or the answer's own code. This has to precede the success
  // check, or status 401 with code 0 in the body would count as granted.
  if (answer.statusCode === LOGIN_REQUIRED || answer.code === LOGIN_REQUIRED)
    throw answerError(LOGIN_REQUIRED, wordsOf(answer, '请先登录'))
  // Success doesn't promise a task: the data may be null.
  if (isGranted(answer)) return answer.data as PosterTaskHandoff | null
  const words = wordsOf(answer, '请求失败')
  tell(words)
  throw answerError(answer.code, words)
}

/**
 * The product detail is a quiet read through `readAi`; the three task calls share
 * `requestWxShopTask` and its toasts.
 */
export const shopTasks = {
  getWxShopProductDetail: (query: { productId: Id }) =>
    readAi<WxShopProduct | null>(withGivenQuery('/member/user/wechat-channel/product-detail', query), {
      header,
      fallback: '商品信息加载失败',
    }),
  getPosterTaskAiHandoffContext: (query: { handoffToken: string }) => requestWxShopTask('ai-handoff/get', 'GET', query),
  generatePosterTaskAigc: (body: PosterTaskOrder) =>
    requestWxShopTask('aigc-generate', 'POST', body, '任务图文生成中...'),
  savePosterTaskAigcResult: (body: PosterTaskReport) => requestWxShopTask('aigc-result', 'POST', body),
}
