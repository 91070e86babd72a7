// An operation can resolve an envelope, resolve `false`, reject with nothing (login wanted) or reject with code 401
// (session over). The user has been told in each case; these let a caller handle all of them in one line.
import { isScriptError } from '@/tamsel/helper/error'
import type { Answer, ResponseEnvelope } from './types'

export const isSuccess = <Data>(
  answer: Answer<Data> | null | undefined,
): answer is ResponseEnvelope<Data> & { code: 0 } => !!answer && answer.code === 0

/** Never rejects: a rejection becomes `false`. Nobody has been told of a slip of our own code, so it is logged. */
export const answerOf = <Data>(call: Promise<Answer<Data>>): Promise<Answer<Data>> =>
  call.catch(reason => {
    if (isScriptError(reason)) console.error('[Request]', reason)
    return false
  })

/** The `data` of a successful answer; nothing in every other case. */
export async function dataOf<Data>(call: Promise<Answer<Data>>) {
  const answer = await answerOf(call)
  return isSuccess(answer) ? answer.data : undefined
}

/** What a successful answer carries, also from the pay and top-up services, whose older form calls it `result`. */
export const payloadOf = <Data>(answer: Answer<Data>) =>
  isSuccess(answer) ? (answer.data ?? (answer as { result?: Data }).result) : undefined

/** For writes whose answer carries nothing. */
export const succeeds = async (call: Promise<Answer>) => isSuccess(await answerOf(call))

/** The backend's own words for a failure, else ours. */
export const messageOf = (answer: Answer, fallback: string) => (answer && answer.msg) || fallback

/** The backend has understood the call and said no. The message is its own words, and may be empty. */
export class Refusal extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message)
  }
}

/** A backend that has crashed or is overrun says nothing about what was asked for. */
export const isRefusalCode = (code: unknown) => typeof code === 'number' && code !== 429 && (code < 500 || code > 599)

/** Done or refused. Silence and a crash leave open what became of the call. */
export const isSettled = (answer: Answer) => answer !== false && isRefusalCode(answer.code)

/** A `Refusal` when the backend said no, else an error; either has whatever words came. */
export function failureOf(answer: Answer, fallback = '') {
  const words = messageOf(answer, fallback)
  return answer && isSettled(answer) ? new Refusal(answer.code, words) : new Error(words)
}

/** The `data` of a successful answer, for loads that are written as plain steps; otherwise it throws its failure. */
export async function unwrap<Data>(call: Promise<Answer<Data>>, fallback = '') {
  const answer = await call
  if (answer && answer.code === 0) return answer.data
  throw failureOf(answer, fallback)
}
