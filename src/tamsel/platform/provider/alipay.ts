import { authorize } from '@/kit/login'
import { getStorage, setStorage } from '@/kit/storage'
import { socialLogin } from '@/tamsel/api/member/auth'
import { SOCIAL_TYPE, socialBind, socialUnbind } from '@/tamsel/api/member/social'
import { dataOf, succeeds } from '@/tamsel/request/answer'
import { linkedAccount, NO_STATE, orFalse } from './exchange'

const TYPE = SOCIAL_TYPE.ALIPAY
const OPENID_KEY = 'openid'

const alipayCode = () => authorize({ provider: 'alipay', scopes: 'auth_user' })

export const alipayMiniProgramProvider = {
  login: orFalse(async () => {
    const session = await dataOf(socialLogin(TYPE, await alipayCode(), NO_STATE))
    if (session) setStorage(OPENID_KEY, session.openid)
    return !!session
  }),

  bind: orFalse(async () => {
    const openid = await dataOf(socialBind(TYPE, await alipayCode(), NO_STATE))
    if (openid) setStorage(OPENID_KEY, openid)
    return openid !== undefined
  }),

  unbind: (openid: string) => succeeds(socialUnbind(TYPE, openid)),

  getInfo: () => linkedAccount(TYPE),

  /** The openid of the last login or link; with `force`, the backend is asked when none is known. */
  async getOpenid(force = false) {
    const known = getStorage<string>(OPENID_KEY)
    if (known || !force) return known
    const openid = (await linkedAccount(TYPE))?.openid ?? ''
    if (openid) setStorage(OPENID_KEY, openid)
    return openid
  },
}
