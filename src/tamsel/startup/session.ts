import { refreshToken } from '@/tamsel/api/member/auth'
import { setSessionKeeper } from '@/tamsel/request/keeper'
import { showAuthModal } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'

/** Hands the request layer its session. It comes before the first request. */
export const connectSession = () =>
  setSessionKeeper({
    isLogin: () => useUserStore().isLogin,
    memberId: () => useUserStore().userInfo.id,
    askToSignIn: () => showAuthModal(),
    keepTokens: tokens => useUserStore().setToken(tokens.accessToken, tokens.refreshToken, tokens.expiresTime),
    welcome: () => void useUserStore().loginAfter(),
    refresh: refreshToken,
    end: () => useUserStore().logout(),
  })
