import type { ContactProfile } from '@/tamsel/api/member/profile'
import { fieldsOf } from '@/tamsel/helper/record'
import { onlyText } from '@/tamsel/helper/text'

export type SocialInfo = ContactProfile

export const MAX_LENGTH = { qq: 20, wechat: 18 } as const

export function normalizeSocialInfo(source: unknown): SocialInfo {
  const { qq, wechat } = fieldsOf(source)
  return { qq: onlyText(qq), wechat: onlyText(wechat) }
}

/** The first thing that is wrong; the empty text when nothing is. Both fields may be empty. */
export function validateSocialInfo(info: Partial<SocialInfo>) {
  const { qq, wechat } = normalizeSocialInfo(info)
  if (qq.length > MAX_LENGTH.qq) return `QQ号不能超过${MAX_LENGTH.qq}位`
  if (/\D/.test(qq)) return 'QQ号只能填写数字'
  if (wechat.length > MAX_LENGTH.wechat) return `微信号不能超过${MAX_LENGTH.wechat}个字符`
  if (/[^\w@.+-]/.test(wechat)) return '微信号只能填写字母、数字或邮箱字符'
  return ''
}
