// An operation can resolve an envelope, resolve `false`, reject with nothing (login wanted) or reject with code 401
// (session over). The user has been told in each case; these let a caller handle all of them in one line.
import type { Answer, ResponseEnvelope } from './types'

export const isSuccess = <Data>(answer: Answer<Data>): answer is ResponseEnvelope<Data> & { code: 0 } =>
  answer !== false && answer.code === 0

/** Never rejects: a rejection becomes `false`. */
export const answerOf = <Data>(call: Promise<Answer<Data>>): Promise<Answer<Data>> => call.catch(() => false as const)

/** The `data` of a successful answer; nothing in every other case. */
export async function dataOf<Data>(call: Promise<Answer<Data>>) {
  const answer = await answerOf(call)
  return isSuccess(answer) ? answer.data : undefined
}

/** For writes whose answer carries nothing. */
export const succeeds = async (call: Promise<Answer>) => isSuccess(await answerOf(call))

/** The backend's own words for a failure, else ours. */
export const messageOf = (answer: Answer, fallback: string) => (answer && answer.msg) || fallback
