// What `useLoad` and `usePagedList` have in common: when they load, whose records they hold, and how a load can end.
import { onScopeDispose } from 'vue'
import { onLoad, onPullDownRefresh, onShow, type Page, stopPullDownRefresh, usePage } from '@/kit/pages'
import { latestOnly } from '@/tamsel/helper/async'
import { errorText, isScriptError } from '@/tamsel/helper/error'
import { quietly, Refusal } from '@/tamsel/request'
import { startsQuietly } from '@/tamsel/request/quiet'
import { askToSignIn } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'
import { onMemberChange } from './on-member-change'

/** "missing" is the backend's own word that there is nothing. A lost connection is never that: it is "failed". */
export type LoadStatus = 'loading' | 'ready' | 'missing' | 'failed' | 'signedOut'

/** Whether the backend has said what there is. */
export const isAnswered = (status: LoadStatus) => status === 'ready' || status === 'missing'

export interface LoadOptions {
  /**
   * - "show": when the page opens, and quietly again whenever it is shown again, also on the return to the app. What is
   *   on screen stays until the answer comes. The default for what depends on the member.
   * - "load": only when the page opens. The default for the rest, and for a form, whose fields a later answer would undo.
   * - "demand": only when `reload` is called.
   */
  on?: 'load' | 'show' | 'demand'
  /**
   * `true` for a member's own records: nothing is asked for a visitor, and a change of member clears them.
   * "optional" for what everybody may see, but a member sees differently.
   */
  member?: boolean | 'optional'
  /** What meets a visitor who comes for a member's records; the login popup when absent. */
  onVisitor?: () => void
  /** A refusal counts as "missing" unless the page would rather offer a retry. */
  refusal?: 'missing' | 'failed'
  /** Whether pulling the page down reloads; it does unless `on` is "demand". The route decides if it can be pulled. */
  pullDown?: boolean
}

export type Outcome<Data> =
  { status: 'ready'; data: Data } | { status: 'missing' | 'failed' | 'signedOut'; message: string }

interface Holder {
  status(): LoadStatus
  reload(): Promise<unknown>
  /** Reloads what is on screen, all of it. */
  reread(): Promise<unknown>
  clear(status: 'loading' | 'signedOut'): void
}

const refreshes = new WeakMap<Page, Promise<unknown>[]>()

/** Pulling the page down does this work. The indicator turns until all such work of the page has ended. */
export function refreshOnPullDown(work: () => Promise<unknown>) {
  const page = usePage()
  onPullDownRefresh(async () => {
    const running = [...(refreshes.get(page) ?? []), work()]
    refreshes.set(page, running)
    await Promise.allSettled(running)
    if (refreshes.get(page) !== running) return
    refreshes.delete(page)
    stopPullDownRefresh(page)
  })
}

export function useLoading(holder: Holder, options: LoadOptions) {
  const { member = false, on = member ? 'show' : 'load', refusal = 'missing', pullDown = on !== 'demand' } = options
  // Whoever has closed the popup finds the way to it on the page, and is not asked again at every return.
  const { onVisitor = () => startsQuietly() || askToSignIn() } = options
  const page = usePage()
  const user = useUserStore()
  const loads = latestOnly()
  let wasAskedFor = false

  /** What a member had on screen when their session lapsed stays: it may be a form. */
  function signedOut(): Outcome<never> {
    return { status: holder.status() === 'ready' ? 'failed' : 'signedOut', message: '' }
  }

  function setback(error: unknown): Outcome<never> {
    if (error instanceof Refusal) return { status: refusal, message: error.message }
    // The request layer rejects with something other than an error only when it wants a login.
    if (!(error instanceof Error)) return user.isLogin ? { status: 'failed', message: '' } : signedOut()
    if (isScriptError(error)) console.error(`[Load] ${page.path}`, error)
    return { status: 'failed', message: errorText(error, '') }
  }

  /** Never rejects. Resolves nothing when a newer attempt, a change of member or the page's end has outdated it. */
  async function attempt<Data>(fetch: (isWanted: () => boolean) => Promise<Data>): Promise<Outcome<Data> | undefined> {
    const isLatest = loads.begin()
    wasAskedFor = true
    if (member === true && !user.isLogin) {
      if (page.isTop) onVisitor()
      return signedOut()
    }
    try {
      const data = await fetch(isLatest)
      return isLatest() ? { status: 'ready', data } : undefined
    } catch (error) {
      return isLatest() ? setback(error) : undefined
    }
  }

  /** After a lapse, what is on screen waits for its member behind the login popup. */
  function followMember(hasLeft: boolean) {
    const waitedForMember = holder.status() === 'signedOut'
    if (!member && !waitedForMember) return
    const isReadAgain = user.isLogin || (hasLeft && member === 'optional')
    if (waitedForMember || hasLeft) {
      loads.cancel()
      holder.clear(isReadAgain ? 'loading' : 'signedOut')
    } else if (member === true && holder.status() === 'ready' && on !== 'show') {
      // It may be a form that they are back to.
      return
    }
    if (!isReadAgain) return
    const loadsWhenShown = on === 'show' && !page.isShown
    if (wasAskedFor && !loadsWhenShown) void refresh()
  }

  /** Nobody has asked for what is read again, so nobody hears of it. */
  const refresh = () => (wasAskedFor ? quietly(holder.reread) : holder.reload())

  onMemberChange(followMember)
  onScopeDispose(loads.cancel)
  if (on === 'load') onLoad(() => holder.reload())
  if (on === 'show') onShow(refresh)
  if (pullDown) refreshOnPullDown(() => holder.reload())

  return { attempt, refresh, cancel: loads.cancel }
}
