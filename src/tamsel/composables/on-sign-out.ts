import { watch } from 'vue'
import { useUserStore } from '@/tamsel/stores/user'

/** For what a page holds of a member outside its loaders: the next one may sign in over the very same page. */
export function onSignOut(forget: () => unknown) {
  const user = useUserStore()
  watch(
    () => user.isLogin,
    isLogin => isLogin || forget(),
  )
}
