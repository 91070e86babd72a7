import { useUserStore } from '@/tamsel/stores/user'
import { onMemberChange } from './on-member-change'

/**
 * For what a page holds of a member outside its loaders: the next one may sign in over the very same page. It hears
 * only a member who leaves, so what a visitor has typed outlives their sign-in.
 */
export function onSignOut(forget: () => unknown) {
  const user = useUserStore()
  let hadMember = user.isLogin
  onMemberChange(() => {
    if (hadMember) forget()
    hadMember = user.isLogin
  })
}
