import { getStorage } from '@/kit/storage'
import { getSocialUser } from '@/tamsel/api/member/social'
import type { ThirdLoginAnswer } from '@/tamsel/api/migration/third'
import { toast } from '@/tamsel/helper/toast'
import { dataOf } from '@/tamsel/request/answer'

/** The backend wants a `state` with every code, but the SDKs have none to give. */
export const NO_STATE = 'default'

/** The share link through which the user came, which the backend credits when they sign in. */
export const shareInfo = () => getStorage<object>('shareLog') || {}

/** Whether the answer signed the user in, which they are told. Only `error` says so: `code` can be 0 either way. */
export function confirmSignIn(answer: ThirdLoginAnswer) {
  const isSignedIn = answer !== false && answer.error === 0
  if (isSignedIn) toast('登录成功')
  return isSignedIn
}

/** The outside account of this type that the member has linked, if any. */
export const linkedAccount = async (type: number) => (await dataOf(getSocialUser(type))) ?? undefined

/** Turns every failure of a step into false. */
export const orFalse =
  <Input extends unknown[]>(step: (...input: Input) => Promise<boolean>) =>
  (...input: Input) =>
    step(...input).catch(() => false)
