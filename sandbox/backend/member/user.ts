import type { ProfileUpdate } from '@/tamsel/api/member/user'
import { type Call, defineArea, refuse } from '../core/area'

export default defineArea({
  operations: {
    'GET /member/user/get': ({ member }) => member.user,

    'PUT /member/user/update'({ member: { user }, body }: Call<ProfileUpdate>) {
      const { nickname = user.nickname, avatar = user.avatar, sex = user.sex } = body
      if (!nickname.trim()) refuse(400, '用户昵称不能为空')
      Object.assign(user, { nickname, avatar, sex })
      return true
    },
  },
})
