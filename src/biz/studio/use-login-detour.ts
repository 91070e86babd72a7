import { navigateTo } from '@/kit/pages'
import { useExit } from '@/tamsel/composables/use-exit'
import { withQuery } from '@/tamsel/helper/query'
import { toast } from '@/tamsel/helper/toast'
import { replacePage } from '@/tamsel/router'
import { LOGIN_PAGE } from '@/tamsel/router/paths'

/** Says why a login is needed, and a moment later leads to the login page, which knows the way back. */
export function useLoginDetour() {
  const exit = useExit()

  return (message: string, returnAddress: string, afterMs = 300) => {
    const login = withQuery(LOGIN_PAGE, { Rurl: returnAddress })
    toast(message)
    exit.leaveAfter(afterMs, () => navigateTo(login).catch(() => replacePage(login)))
  }
}
