import { bearerToken, closeSession, type Member, members, openSession, sessions } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import type { World } from '../core/world'

/** The end of every way to sign in: a locked account gets no session. */
export function signIn(world: World, member: Member) {
  if (member.disabled) refuse(1004003001, '登录失败，账号被禁用')
  return openSession(world, member)
}

export const memberWithMobile = (world: World, mobile: string | undefined) =>
  mobile ? members(world).find(({ user }) => user.mobile === mobile) : undefined

export default defineArea({
  operations: {
    'POST /member/auth/login'({ world, body }: Call<{ mobile?: string; password?: string }>) {
      const member = memberWithMobile(world, body.mobile)
      if (!member?.password || member.password !== body.password) refuse(1004003000, '登录失败，账号密码不正确')
      return signIn(world, member)
    },

    'POST /member/auth/logout'({ world, request }) {
      closeSession(world, bearerToken(request))
      return true
    },

    // A refresh token is good for one use: the session it belonged to ends with it.
    'POST /member/auth/refresh-token'({ world, query }) {
      const { open } = sessions(world)
      const session =
        [...open].find(({ refreshToken }) => refreshToken === query.refreshToken) ?? refuse(401, '无效的刷新令牌')
      open.delete(session)
      return signIn(world, session.member)
    },

    'GET /member/auth/check-token': ({ viewer }) => Boolean(viewer),
  },
})
