/*
 * Turns a form into an order for the AI backend. A submitter made here checks the required fields,
 * then the form's own rule, then builds the body and posts it. The first fault ends the run with a
 * toast and a rejection, before a request is made.
 */
import { KitError } from '@/kit/error'
import { showToast, whileLoading } from '@/kit/messages'
import { textOf } from '@/tamsel/helper/text'
import { aiRequestErrorText, answerError, askAi, complain, isGranted, wordsOf } from './client'
import type { CreatedOrder } from './records'

export type OrderForm = Record<string, unknown>

/** Blocks the page while it runs, and toasts every failure before it rejects. */
export async function postAiOrder<Data = CreatedOrder>(path: string, body: unknown, loadingTitle = '提交中...') {
  const answer = await whileLoading(loadingTitle, () => askAi(`/ai/order/${path}`, { method: 'POST', body })).catch(
    (failure: unknown) => {
      if (failure instanceof KitError) showToast(aiRequestErrorText(failure))
      throw failure
    },
  )
  if (isGranted(answer)) return answer.data as Data
  const words = wordsOf(answer, '生成失败')
  showToast(words)
  throw answerError(answer.code, words)
}

/**
 * A list counts once one entry is truthy: `['', 'b']` passes, `['', '']` doesn't.
 */
export const isPresent = (value: unknown) => (Array.isArray(value) ? value.some(Boolean) : textOf(value) !== '')

interface Submitter {
  path: string
  required?: (string | { key: string; message?: string })[]
  /** What else is wrong with the form, if anything. */
  validate?: (form: OrderForm) => string | false | undefined
  build?: (form: OrderForm) => object
  loadingTitle?: string
}

export function buildAiOrderSubmitter({ path, required = [], validate, build, loadingTitle }: Submitter) {
  const rules = required.map(rule => (typeof rule === 'string' ? { key: rule, message: '' } : rule))
  return (form: OrderForm = {}): Promise<CreatedOrder> => {
    const lacking = rules.find(({ key }) => !isPresent(form[key]))
    // `validate` runs once no required field is lacking, so it may rely on them.
    const fault = lacking ? lacking.message || `${lacking.key}不能为空` : validate?.(form)
    // Without `build` the form itself is the body.
    return fault ? complain(fault) : postAiOrder(path, build?.(form) ?? form, loadingTitle)
  }
}
