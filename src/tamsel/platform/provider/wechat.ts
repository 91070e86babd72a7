import { KitError } from '@/kit/error'
import { authorize } from '@/kit/login'
import { SOCIAL_TYPE, socialBind } from '@/tamsel/api/member/social'
import { wechat } from '@/tamsel/api/migration/third'
import { toast } from '@/tamsel/helper/toast'
import { succeeds } from '@/tamsel/request/answer'
import { confirmSignIn, linkedAccount, NO_STATE, orFalse, shareInfo } from './exchange'

const TYPE = SOCIAL_TYPE.WECHAT_OPEN_PLATFORM

const wechatCode = () =>
  authorize({ provider: 'wechat', onlyAuthorize: true }).catch(error => {
    toast((error instanceof KitError && error.reason) || '微信授权失败')
    throw error
  })

export const wechatOpenPlatformProvider = {
  login: orFalse(async () => {
    const payload = encodeURIComponent(JSON.stringify({ code: await wechatCode() }))
    return confirmSignIn(await wechat.login({ platform: 'openPlatform', shareInfo: shareInfo(), payload }))
  }),

  /** Links the phone's WeChat account to the signed-in member, or renews that link. */
  bindNew: orFalse(async () => succeeds(socialBind(TYPE, await wechatCode(), NO_STATE))),

  getInfo: () => linkedAccount(TYPE),

  /** The empty text when the member has linked no WeChat account. */
  getOpenid: async () => (await linkedAccount(TYPE))?.openid ?? '',
}
