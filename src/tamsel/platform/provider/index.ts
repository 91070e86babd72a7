// A login provider trades an authorisation from another app for a session, or for a link to the member's account.
// None of them ever rejects: whatever goes wrong resolves false, or nothing.
import { platformName } from '../name'
import { alipayMiniProgramProvider } from './alipay'
import { appleProvider } from './apple'
import { wechatOpenPlatformProvider } from './wechat'

const PROVIDERS = { wechat: wechatOpenPlatformProvider, alipay: alipayMiniProgramProvider, apple: appleProvider }

export type ProviderName = keyof typeof PROVIDERS

export const ownProviderName = () => (platformName() === 'alipayMiniProgram' ? 'alipay' : 'wechat')

/** Without a name, the platform's own provider. */
export function useProvider(): (typeof PROVIDERS)[ReturnType<typeof ownProviderName>]
export function useProvider<Name extends ProviderName>(name: Name): (typeof PROVIDERS)[Name]
export function useProvider(name: ProviderName = ownProviderName()) {
  return PROVIDERS[name]
}
