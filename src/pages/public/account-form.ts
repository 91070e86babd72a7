// What the invitation and the WeChat binding both check before they send. Each says its first fault in a toast.
import { isMobileNumber } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'

type Fault = string | false | undefined

export const emptyAccountForm = (mobile = '', inviteCode = '') => ({ mobile, code: '', inviteCode })

export const mobileFault = (mobile: string) => !isMobileNumber(mobile) && '请输入正确的手机号'

export const agreementFault = (isAgreed: boolean) => !isAgreed && '请先阅读并同意用户协议和隐私政策'

export const isSmsCode = (code: string) => /^\d{4,6}$/.test(code)

export const inviteLengthFault = (inviteCode: string, most: number) =>
  (inviteCode.length === 1 || inviteCode.length > most) && `邀请码长度应为 2-${most} 位`

/** Toasts the first of these faults, and says whether there was none. */
export function passes(...faults: Fault[]) {
  const fault = faults.find(Boolean)
  if (fault) toast(fault)
  return !fault
}
