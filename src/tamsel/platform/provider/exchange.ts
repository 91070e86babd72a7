import { KitError } from '@/kit/error'
import { getStorage } from '@/kit/storage'
import { getSocialUser } from '@/tamsel/api/member/social'
import type { ThirdLoginAnswer } from '@/tamsel/api/migration/third'
import { toast } from '@/tamsel/helper/toast'
import { dataOf } from '@/tamsel/request/answer'
import { FAILED_LOGIN, tokensIn } from '@/tamsel/request/session'

/** The backend wants a `state` with every code, but the SDKs have none to give. */
export const NO_STATE = 'default'

/** The share link through which the user came, which the backend credits when they sign in. */
export const shareInfo = () => getStorage<object>('shareLog') || {}

/** Whether the answer signed the user in, which they are told. A refusal shows in `error`: `code` can be 0 even then. */
export function confirmSignIn(answer: ThirdLoginAnswer) {
  if (!answer || answer.error !== 0) return false
  const isSignedIn = !!tokensIn(answer.data)
  toast(isSignedIn ? '登录成功' : FAILED_LOGIN.msg)
  return isSignedIn
}

/** The outside account of this type that the member has linked, if any. */
export const linkedAccount = async (type: number) => (await dataOf(getSocialUser(type))) ?? undefined

const isUsersOwnDoing = ({ reason }: KitError) => /cancel|取消/i.test(reason)

/** Turns every failure of a step into false. The user reads `failureText` when the other app has failed them. */
export const orFalse =
  <Input extends unknown[]>(step: (...input: Input) => Promise<boolean>, failureText = '') =>
  (...input: Input) =>
    step(...input).catch(error => {
      console.warn('[Provider]', error)
      if (failureText && error instanceof KitError && !isUsersOwnDoing(error)) toast(failureText)
      return false
    })
