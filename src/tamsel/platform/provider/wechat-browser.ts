// WeChat's own browser has no login SDK. The user authorises on a page of WeChat's, which sends them back with a code.
import { currentAddress, openInAppWeb } from '@/kit/device'
import { parseQuery, splitAddress } from '@/kit/pages'
import { getStorage, removeStorage, setStorage } from '@/kit/storage'
import { socialAuthRedirect, socialLogin } from '@/tamsel/api/member/auth'
import { SOCIAL_TYPE, socialBind } from '@/tamsel/api/member/social'
import { dataOf, succeeds } from '@/tamsel/request/answer'
import { closeAuthModal } from '@/tamsel/stores/modal'

const TYPE = SOCIAL_TYPE.WECHAT_OPEN_PLATFORM
const ERRAND_KEY = 'wechat-authorization'
const EXCHANGES = { login: socialLogin, bind: socialBind }

interface Errand {
  purpose: keyof typeof EXCHANGES
  state: string | undefined
}

const queryOf = (address: string) => parseQuery(splitAddress(address.replace(/#.*/s, ''))[1])

/** Always resolves false: how it ends is known only to the start that follows. */
export async function leaveToAuthorize(purpose: Errand['purpose']) {
  const address = await dataOf(socialAuthRedirect(TYPE, currentAddress()))
  if (!address) return false
  setStorage(ERRAND_KEY, { purpose, state: queryOf(address).state } satisfies Errand)
  await openInAppWeb(address)
  return false
}

/** Only a code that this browser has asked for counts: a link with somebody else's would sign the user in as them. */
export async function finishAuthorization() {
  const errand = getStorage<Errand>(ERRAND_KEY)
  const { code, state } = queryOf(currentAddress())
  if (!errand || !code || !state || state !== errand.state) return
  removeStorage(ERRAND_KEY)
  if (await succeeds(EXCHANGES[errand.purpose](TYPE, code, state))) closeAuthModal()
}
