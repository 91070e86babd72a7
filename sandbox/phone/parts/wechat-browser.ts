// WeChat's own browser, which a page knows by its user agent.
import { playedPlatform } from '../platform'

const { userAgent } = navigator

Object.defineProperty(navigator, 'userAgent', {
  configurable: true,
  get: () => (playedPlatform() === 'WechatOfficialAccount' ? `${userAgent} MicroMessenger/8.0.56` : userAgent),
})
