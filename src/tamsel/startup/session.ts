import { dismissQuestions } from '@/kit/messages'
import { onStorageChange } from '@/kit/storage'
import { type LoginResult, refreshToken } from '@/tamsel/api/member/auth'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { setSessionKeeper } from '@/tamsel/request/keeper'
import type { SessionTokens } from '@/tamsel/request/types'
import { askToSignIn } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'

/** Every way to sign in passes here, so that none can fail without a word. */
function keepTokens({ accessToken, refreshToken, expiresTime, userId }: SessionTokens & Partial<LoginResult>) {
  try {
    useUserStore().setToken(accessToken, refreshToken, expiresTime, userId)
  } catch (error) {
    toast(errorText(error, '登录失败，请重试'))
    throw error
  }
}

/** Hands the request layer its session. It comes before the first request. */
export const connectSession = () =>
  setSessionKeeper({
    isLogin: () => useUserStore().isLogin,
    memberId: () => (useUserStore().isLogin ? useUserStore().memberId : undefined),
    followOtherTabs: () => useUserStore().followOtherTabs(),
    askToSignIn,
    keepTokens,
    welcome: () => void useUserStore().loginAfter(),
    refresh: refreshToken,
    end: () => useUserStore().lapse(),
  })

/** Two tabs share one session. One that was asleep catches up when it comes to the foreground. */
export const followOtherTabs = () => onStorageChange(() => useUserStore().followOtherTabs())

/** A dialog asks one member. Whoever takes their place must not answer it. */
export const dismissQuestionsWithTheirMember = () => onSignOut(dismissQuestions)
