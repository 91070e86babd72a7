import { withGivenQuery } from '@/biz/studio/api/client'
import { CREATION_PAGE } from '@/biz/studio/regenerate'
import { useLoginDetour } from '@/biz/studio/use-login-detour'
import { useUserStore } from '@/tamsel/stores/user'
import type { CreationEntry } from './entry'

export function useCreationLogin({ query, currentFeature }: CreationEntry) {
  const user = useUserStore()
  const leadToLogin = useLoginDetour()

  const detour = (message: string, returnQuery: object, afterMs?: number) =>
    leadToLogin(message, withGivenQuery(CREATION_PAGE, returnQuery), afterMs)

  /** True when a login is required first, so that the action must stop. */
  function requireCreationLogin(message: string) {
    if (!user.isLogin) detour(message, { ...query, feature: currentFeature })
    return !user.isLogin
  }

  return { detour, requireCreationLogin }
}

export type CreationLogin = ReturnType<typeof useCreationLogin>
