import { useLoginGuard } from '@/tamsel/composables/use-login-guard'
import { go } from '@/tamsel/router'
import { sanitizeMovieRedirect } from '@/tamsel/router/return-targets'
import { useUserStore } from '@/tamsel/stores/user'

const MOVIE_PAGES = {
  index: '/pages/movie/index',
  city: '/pages/movie/city',
  film: '/pages/movie/film',
  cinema: '/pages/movie/cinema',
  seats: '/pages/movie/seats',
  confirm: '/pages/movie/confirm',
  'order-list': '/pages/movie/order-list',
  'order-detail': '/pages/movie/order-detail',
}

export function openMoviePage(page: keyof typeof MOVIE_PAGES, query: object = {}) {
  go(MOVIE_PAGES[page], Object.fromEntries(Object.entries(query).filter(([, value]) => value !== '')))
}

export function useMovieLogin() {
  const user = useUserStore()
  const guard = useLoginGuard(sanitizeMovieRedirect)

  /** The member record, and with it the id, arrives a moment after the session. */
  async function requireMemberId() {
    if (!user.userInfo.id) await user.getInfo()
    if (!user.userInfo.id) throw new Error('登录信息正在更新，请稍后重试')
    return String(user.userInfo.id)
  }

  return {
    /** For a load: opens the login page once in the page's life. */
    onVisitor: guard.ensureLogin,
    /** For a tap. Resolves whether somebody is signed in, and opens the login page if not. */
    requireMovieLogin: guard.askAgain,
    requireMemberId,
  }
}
