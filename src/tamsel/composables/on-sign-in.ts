import { watch } from 'vue'
import { useUserStore } from '@/tamsel/stores/user'

/**
 * For a page that shows a member's own records. The login popup opens and closes over the page without showing it
 * anew, so the page would keep the failure that the visitor met, or what the previous member saw.
 */
export function onSignIn(load: () => unknown) {
  const user = useUserStore()
  watch(
    () => user.isLogin,
    isLogin => isLogin && load(),
  )
}
