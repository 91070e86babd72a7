// WeChat's own browser, which a page knows by its user agent and speaks to through its bridge.
import type { WechatBridge } from '@/kit/host/payment'
import { provideHostObject } from '../host'
import { playedPlatform } from '../platform'
import { answerLater } from '../script'
import { chooseKeptAddress } from './mini-program'
import { acceptTransfer, payInBrowser } from './payment'

const { userAgent } = navigator

Object.defineProperty(navigator, 'userAgent', {
  configurable: true,
  get: () => (playedPlatform() === 'WechatOfficialAccount' ? `${userAgent} MicroMessenger/8.0.56` : userAgent),
})

async function editAddress() {
  const address = await chooseKeptAddress()
  if (!address) return { err_msg: 'edit_address:cancel' }
  return {
    err_msg: 'edit_address:ok',
    userName: address.name,
    telNumber: address.mobile,
    proviceFirstStageName: address.province,
    addressCitySecondStageName: address.city,
    addressCountiesThirdStageName: address.district,
    addressDetailInfo: address.detail,
  }
}

provideHostObject<WechatBridge>(
  'WeixinJSBridge',
  {
    invoke(call, input, reply) {
      if (call === 'editAddress') answerLater('chooseAddress', input, reply, editAddress)
      else if (call === 'getBrandWCPayRequest') answerLater('requestPayment', input, reply, () => payInBrowser(input))
      else answerLater(call, input, reply, async () => ({ err_msg: `${call}:${await acceptTransfer(input)}` }))
    },
  },
  ['WechatOfficialAccount'],
)
