// WeChat's own browser has no login SDK. The user authorises on a page of WeChat's, which sends them back with a code.
import { currentAddress, openInAppWeb } from '@/kit/device'
import { parseQuery, splitAddress } from '@/kit/pages'
import { peekStorage, removeStorage, setStorage } from '@/kit/storage'
import { socialAuthRedirect, socialLogin } from '@/tamsel/api/member/auth'
import { SOCIAL_TYPE, socialBind } from '@/tamsel/api/member/social'
import { dataOf, succeeds } from '@/tamsel/request/answer'
import { closeAuthModal } from '@/tamsel/stores/modal'

const TYPE = SOCIAL_TYPE.WECHAT_OPEN_PLATFORM
const ERRAND_KEY = 'wechat-authorization'
/** Nobody takes longer over WeChat's page. One who never came back is on no errand for ever. */
const LONGEST_ERRAND_MS = 30 * 60_000
const EXCHANGES = { login: socialLogin, bind: socialBind }

interface Errand {
  purpose: keyof typeof EXCHANGES
  state: string | undefined
  begunAt: number
}

const queryOf = (address: string) => parseQuery(splitAddress(address.replace(/#.*/s, ''))[1])

/** Always resolves false: how it ends is known only to the start that follows. */
export async function leaveToAuthorize(purpose: Errand['purpose']) {
  const address = await dataOf(socialAuthRedirect(TYPE, currentAddress()))
  if (!address) return false
  setStorage(ERRAND_KEY, { purpose, state: queryOf(address).state, begunAt: Date.now() } satisfies Errand)
  await openInAppWeb(address)
  return false
}

/**
 * What this browser has sent the user to WeChat for, unless they come back with another `state`. It outlives a reload and
 * the app. Whatever else an address brings counts only then: anybody can put their own WeChat account into a link.
 */
export function errandUnderWay(state: string | undefined) {
  const errand = peekStorage<Errand>(ERRAND_KEY)
  const isUnderWay = !!errand && Date.now() - errand.begunAt < LONGEST_ERRAND_MS
  return isUnderWay && (!state || state === errand.state) ? errand : undefined
}

export const endErrand = () => removeStorage(ERRAND_KEY)

/** A code that this browser has not asked for would sign the user in as somebody else. */
export async function finishAuthorization() {
  const { code, state } = queryOf(currentAddress())
  const errand = errandUnderWay(state)
  if (!errand || !code || !state) return
  endErrand()
  if (await succeeds(EXCHANGES[errand.purpose](TYPE, code, state))) closeAuthModal()
}
