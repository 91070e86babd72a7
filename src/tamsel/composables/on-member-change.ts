import { watch } from 'vue'
import { sameId } from '@/tamsel/helper/id'
import { useUserStore } from '@/tamsel/stores/user'

/**
 * Hears every change of who is signed in, also under the login popup. `hasLeft` is false for a visitor who signs in, for
 * a session that ends by itself, and for its member's return.
 */
export function onMemberChange(follow: (hasLeft: boolean) => unknown) {
  const user = useUserStore()
  watch([() => user.isLogin, () => user.memberId], ([isLogin, id], [wasLogin, formerId]) => {
    const isSameMember = formerId ? sameId(id, formerId) : wasLogin && isLogin
    const hadMember = wasLogin || !!formerId
    if (isLogin !== wasLogin || !isSameMember) follow(hadMember && !isSameMember)
  })
}

/** For what a page asks for when somebody is there: a visitor signs in over it, or a member is back after a lapse. */
export function onSignIn(follow: () => unknown) {
  const user = useUserStore()
  onMemberChange(() => user.isLogin && follow())
}
