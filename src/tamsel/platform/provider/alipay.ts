import { authorize } from '@/kit/host/login'
import { isPhoneNumberGranted, type PhoneNumberGrant, requestSubscribeMessage } from '@/kit/host/mini-program'
import { getStorage, setStorage } from '@/kit/storage'
import { socialLogin } from '@/tamsel/api/member/auth'
import {
  getSubscribeTemplateList,
  SOCIAL_TYPE,
  type SubscribeTemplate,
  socialBind,
  socialUnbind,
} from '@/tamsel/api/member/social'
import { dataOf, succeeds } from '@/tamsel/request/answer'
import { FAILED_LOGIN } from '@/tamsel/request/session'
import { checkMiniProgramUpdate } from '../update/check-mini-program'
import { linkedAccount, NO_STATE, orFalse } from './exchange'

const TYPE = SOCIAL_TYPE.ALIPAY
const OPENID_KEY = 'openid'

const alipayCode = () => authorize({ provider: 'alipay', scopes: 'auth_user' })

let subscribeTemplates: SubscribeTemplate[] = []

async function signIn(code: string) {
  const session = await dataOf(socialLogin(TYPE, code, NO_STATE))
  if (session) setStorage(OPENID_KEY, session.openid)
  return !!session
}

export const alipayMiniProgramProvider = {
  async load() {
    checkMiniProgramUpdate()
    subscribeTemplates = (await dataOf(getSubscribeTemplateList())) ?? subscribeTemplates
  },

  checkUpdate: checkMiniProgramUpdate,

  login: orFalse(async () => signIn(await alipayCode()), FAILED_LOGIN.msg),

  mobileLogin: orFalse(
    async (grant: PhoneNumberGrant) => isPhoneNumberGranted(grant) && signIn(await authorize({})),
    FAILED_LOGIN.msg,
  ),

  /** The backend takes no phone number from Alipay. */
  bindUserPhoneNumber: async (_grant: PhoneNumberGrant) => false,

  /** Asks the user to accept the messages whose templates have these words in their titles. */
  async subscribeMessage(titles: string | string[], onAccepted?: () => void) {
    const ids = [titles]
      .flat()
      .flatMap(words => subscribeTemplates.find(({ title }) => title.includes(words))?.id ?? [])
    if (ids.length === 0) return
    if (await requestSubscribeMessage(ids).catch(() => false)) onAccepted?.()
    else console.warn('[Subscribe Message] The user did not accept', ids)
  },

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
