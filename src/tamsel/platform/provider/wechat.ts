import { isCancellation, KitError } from '@/kit/error'
import { authorize } from '@/kit/host/login'
import { canConfirmTransfer, confirmTransfer } from '@/kit/host/merchant-transfer'
import type { PhoneNumberGrant } from '@/kit/host/mini-program'
import { weixinMiniAppLogin } from '@/tamsel/api/member/auth'
import { SOCIAL_TYPE, socialBind } from '@/tamsel/api/member/social'
import { updateUserMobileByWeixin } from '@/tamsel/api/member/user'
import { wechat } from '@/tamsel/api/migration/third'
import { sameId } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { succeeds } from '@/tamsel/request/answer'
import { sessionKeeper } from '@/tamsel/request/keeper'
import { platformName } from '../name'
import { checkMiniProgramUpdate } from '../update/check-mini-program'
import { confirmSignIn, linkedAccount, NO_STATE, orFalse, shareInfo } from './exchange'
import { finishAuthorization, leaveToAuthorize } from './wechat-browser'

const TYPE = SOCIAL_TYPE.WECHAT_OPEN_PLATFORM

/** The user may agree long after they came back without an answer. Whoever has signed in by then did not ask for it. */
async function wechatCode() {
  const session = sessionKeeper()
  const [wasLogin, asker] = [session.isLogin(), session.memberId()]
  const code = await authorize({ provider: 'wechat', onlyAuthorize: true }).catch(error => {
    toast((error instanceof KitError && error.reason) || '微信授权失败')
    throw error
  })
  // Right after a login it may not be known yet who they are.
  const isAsker = asker ? sameId(asker, session.memberId()) : wasLogin
  if (session.isLogin() && !isAsker) throw new Error('Somebody else has signed in meanwhile')
  return code
}

const isInWechatBrowser = () => platformName() === 'WechatOfficialAccount'

async function requestMerchantTransfer(mchId: string, packageInfo: string) {
  try {
    await confirmTransfer({ mchId, package: packageInfo })
    return { result: 'success', errMsg: '' }
  } catch (error) {
    if (isCancellation(error)) return { result: 'cancel', errMsg: '已取消收款' }
    return { result: 'fail', errMsg: (error instanceof KitError && error.reason) || '确认收款失败' }
  }
}

export const wechatOpenPlatformProvider = {
  async load() {
    if (isInWechatBrowser()) await finishAuthorization()
    else checkMiniProgramUpdate()
  },

  login: orFalse(async () => {
    if (isInWechatBrowser()) return leaveToAuthorize('login')
    const payload = encodeURIComponent(JSON.stringify({ code: await wechatCode() }))
    return confirmSignIn(await wechat.login({ platform: 'openPlatform', shareInfo: shareInfo(), payload }))
  }),

  /** In the mini program: signs in with the number that the user has granted. */
  mobileLogin: orFalse(
    async ({ code }: PhoneNumberGrant) => !!code && succeeds(weixinMiniAppLogin(code, await wechatCode(), NO_STATE)),
  ),

  /** In the mini program: gives the signed-in member the number that the user has granted. */
  bindUserPhoneNumber: orFalse(
    async ({ code }: PhoneNumberGrant) => !!code && succeeds(updateUserMobileByWeixin(code)),
  ),

  /** Links the phone's WeChat account to the signed-in member, or renews that link. */
  bindNew: orFalse(async () =>
    isInWechatBrowser() ? leaveToAuthorize('bind') : succeeds(socialBind(TYPE, await wechatCode(), NO_STATE)),
  ),

  getInfo: () => linkedAccount(TYPE),

  /** The empty text when the member has linked no WeChat account. */
  getOpenid: async () => (await linkedAccount(TYPE))?.openid ?? '',

  /** Lets the member accept a transfer to their WeChat change. Absent where WeChat is out of reach. */
  get requestMerchantTransfer() {
    return canConfirmTransfer() ? requestMerchantTransfer : undefined
  },
}
