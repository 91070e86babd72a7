// The entries of the invitation and of the WeChat binding, and what both check.
import { type Rules, satisfying } from '@/tamsel/composables/use-form'
import { isValidMobile } from '@/tamsel/helper/text'

export const emptyAccountForm = (mobile = '', inviteCode = '') => ({ mobile, code: '', inviteCode, isAgreed: false })

/** In the order in which the faults are said. An invite code is optional. */
export const accountRules = (badCode: string, longestInviteCode: number) =>
  ({
    mobile: [satisfying(isValidMobile, '请输入正确的手机号')],
    isAgreed: [satisfying(Boolean, '请先阅读并同意用户协议和隐私政策')],
    code: [satisfying(code => /^\d{4,6}$/.test(code), badCode)],
    inviteCode: [
      ({ length }) => (length === 1 || length > longestInviteCode) && `邀请码长度应为 2-${longestInviteCode} 位`,
    ],
  }) satisfies Rules<ReturnType<typeof emptyAccountForm>>
