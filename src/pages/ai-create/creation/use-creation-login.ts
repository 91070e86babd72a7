import { withGivenQuery } from '@/biz/studio/api/client'
import { CREATION_PAGE } from '@/biz/studio/regenerate'
import { useLoginDetour } from '@/biz/studio/use-login-detour'
import { usePage } from '@/kit/pages'
import { useVisit } from '@/tamsel/composables/use-visit'
import { useUserStore } from '@/tamsel/stores/user'
import type { CreationEntry } from './entry'

export function useCreationLogin({ query, currentFeature }: CreationEntry) {
  const user = useUserStore()
  const page = usePage()
  const leadToLogin = useLoginDetour()
  const visit = useVisit(() => {})

  const detour = (message: string, returnQuery: object, afterMs?: number) =>
    leadToLogin(message, withGivenQuery(CREATION_PAGE, returnQuery), afterMs)

  /** True when a login is required first, so that the action must stop. */
  function requireCreationLogin(message: string) {
    if (!user.isLogin) detour(message, { ...query, feature: currentFeature })
    return !user.isLogin
  }

  /** For an upload, which is answered later: whether its member still has the form before them. */
  function watchesForm() {
    const isHere = visit()
    return () => isHere() && page.isTop
  }

  return { detour, requireCreationLogin, watchesForm }
}

export type CreationLogin = ReturnType<typeof useCreationLogin>
