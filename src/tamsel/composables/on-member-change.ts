import { watch } from 'vue'
import { useUserStore } from '@/tamsel/stores/user'

/** Hears a sign-in, a sign-out and a change from one member to another, also under the login popup. */
export function onMemberChange(follow: () => unknown) {
  const user = useUserStore()
  // The id arrives a moment after the session, and that is still the same sign-in.
  watch([() => user.isLogin, () => user.userInfo.id], ([isLogin, id], [wasLogin, formerId]) => {
    if (isLogin !== wasLogin || (id && formerId && id !== formerId)) follow()
  })
}
