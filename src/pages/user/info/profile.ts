/*
 * Turns a member record into a complete draft for the profile form and checks the nickname before
 * it is sent. Missing fields get defaults, so a call without arguments gives the blank draft.
 */
import { type ProfileUpdate, SEX } from '@/tamsel/api/member/user'
import { textOf } from '@/tamsel/helper/text'

const LONGEST_NICKNAME = 30

export const PROFILE_SEX_OPTIONS = [
  { name: '男', value: SEX.MALE },
  { name: '女', value: SEX.FEMALE },
]

export type ProfileDraft = Required<ProfileUpdate>

export const profileDraft = ({ nickname, avatar, sex }: ProfileUpdate = {}): ProfileDraft => ({
  nickname: nickname ?? '',
  avatar: textOf(avatar),
  sex: Number(sex) || SEX.UNSET,
})

/** The nickname as it is sent. It throws words for the user. */
export function validateNickname(value: unknown) {
  const nickname = textOf(value)
  if (!nickname) throw new Error('请输入昵称')
  // Spreading counts code points, so an emoji of two UTF-16 units counts once.
  if ([...nickname].length > LONGEST_NICKNAME) throw new Error(`昵称不能超过${LONGEST_NICKNAME}个字符`)
  if (/\p{Cc}/u.test(nickname)) throw new Error('昵称不能包含控制字符')
  return nickname
}
