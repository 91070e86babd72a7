// The login page starts the app anew on the address that is left for it under "Rurl".
import { withGivenQuery } from '@/biz/studio/api/client'
import { CREATION_PAGE } from '@/biz/studio/regenerate'
import { navigateTo, redirectTo, reportFailedMove } from '@/kit/pages'
import { offerStorage } from '@/kit/storage'
import { useExit } from '@/tamsel/composables/use-exit'
import { toast } from '@/tamsel/helper/toast'
import { LOGIN_PAGE } from '@/tamsel/router/paths'
import { useUserStore } from '@/tamsel/stores/user'
import type { CreationEntry } from './entry'

const openLoginPage = () =>
  navigateTo(LOGIN_PAGE)
    .catch(() => redirectTo(LOGIN_PAGE))
    .catch(reportFailedMove)

export function useCreationLogin({ query, currentFeature }: CreationEntry) {
  const user = useUserStore()
  const exit = useExit()

  function detour(message: string, returnQuery: object, afterMs: number) {
    offerStorage('Rurl', withGivenQuery(CREATION_PAGE, returnQuery))
    toast(message)
    exit.leaveAfter(afterMs, openLoginPage)
  }

  /** True when a login is required first, so that the action must stop. */
  function requireCreationLogin(message: string) {
    if (!user.isLogin) detour(message, { ...query, feature: currentFeature }, 300)
    return !user.isLogin
  }

  return { detour, requireCreationLogin }
}

export type CreationLogin = ReturnType<typeof useCreationLogin>
