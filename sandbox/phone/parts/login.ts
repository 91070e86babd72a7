import type { LoginHost, LoginSdk } from '@/kit/host/login'
import { provideHostObject } from '../host'
import { recall } from '../memory'
import { HOSTED, playedPlatform } from '../platform'
import { answerLater } from '../script'
import { presentSheet } from '../sheet'

const TITLES: Record<LoginSdk, string> = { wechat: '微信授权', alipay: '支付宝授权', apple: '通过 Apple 登录' }

/** The backend knows "lin" as member 10001 at every provider, and has never seen "new". */
const ACCOUNTS = { '以 林知夏 继续': 'lin', 以新账号继续: 'new', 取消: '' }

let authorizedAccount = ''

const ownProvider = () => (playedPlatform() === 'alipayMiniProgram' ? 'alipay' : 'wechat')

async function authorize(provider: LoginSdk) {
  // WeChat knows who runs its mini program, and doesn't ask.
  authorizedAccount =
    playedPlatform() === 'WechatMiniProgram'
      ? recall('wechatAccount', 'lin')
      : await presentSheet({
          title: TITLES[provider],
          text: 'Voltara 申请使用你的账号',
          choices: ACCOUNTS,
        })
  if (!authorizedAccount) return { errMsg: 'login:fail 用户取消授权' }
  return { errMsg: 'login:ok', code: `${authorizedAccount}.${Date.now()}` }
}

provideHostObject<LoginHost>(
  'VoltaraLogin',
  {
    login: (request, reply) => answerLater('login', request, reply, () => authorize(request.provider ?? ownProvider())),
    getUserInfo: (provider, reply) =>
      answerLater('getUserInfo', provider, reply, () =>
        authorizedAccount
          ? { errMsg: 'getUserInfo:ok', userInfo: { identityToken: `${authorizedAccount}.${Date.now()}` } }
          : { errMsg: 'getUserInfo:fail 尚未授权' },
      ),
  },
  HOSTED,
)
