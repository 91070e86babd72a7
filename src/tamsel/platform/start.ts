import { isMiniProgram, platformName } from './name'

/** Only inside WeChat or Alipay is there anything to do, and only there is the code for it fetched. */
export async function startPlatform() {
  if (isMiniProgram() || platformName() === 'WechatOfficialAccount')
    await (await import('./start-inside')).startInside()
}
