// What the member-detail modal is given. The backend names most fields of a member in several ways.
import { firstPresentText } from '@/tamsel/helper/text'

export const NO_NICKNAME = '未设置昵称'

export interface MemberDetailField {
  key: string
  label: string
  value: string
  copy?: boolean
}

export interface LevelBadge {
  type: 'top' | 'high' | 'normal' | 'none'
  name: string
}

export interface MemberCard {
  avatar?: string
  name?: string
  activated?: boolean
  level?: LevelBadge
  fields?: MemberDetailField[]
}

/** A row with the first of these values that is given. */
export const cardField = (key: string, label: string, ...values: unknown[]): MemberDetailField => ({
  key,
  label,
  value: firstPresentText(...values),
})

export const contactFields = (wechat: unknown, qq: unknown, mobile: unknown) =>
  [cardField('wechat', '微信', wechat), cardField('qq', 'QQ', qq), cardField('mobile', '手机号', mobile)].map(
    field => ({
      ...field,
      copy: true,
    }),
  )
