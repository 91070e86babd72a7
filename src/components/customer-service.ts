/*
 * Opens customer service: the platform's own chat in the WeChat mini program, elsewhere a link. A
 * link given by the caller wins, and the configuration is fetched only without one.
 */
import { openUrl } from '@/kit/device'
import { container } from '@/kit/host/mini-program'
import { getLoginConfig } from '@/tamsel/api/base/login'
import { toast } from '@/tamsel/helper/toast'
import { platformName } from '@/tamsel/platform/name'
import { isWecomServiceLink, openWecomService } from '@/tamsel/router/wecom'

export type ServiceType = 'default' | 'recharge'

async function configuredLink(type: ServiceType) {
  // A failed request becomes "no link", so the user is told that service is not configured instead
  // of meeting an unhandled error.
  const answer = await getLoginConfig().catch(() => undefined)
  const config = answer ? answer.data || answer.result : undefined
  return type === 'recharge' ? config?.rechargeKefu : config?.kefu
}

export async function openCustomerService({ url, type = 'default' }: { url?: string; type?: ServiceType }) {
  if (platformName() === 'WechatMiniProgram') return container()?.openContact()
  const link = url || (await configuredLink(type))
  const apologise = () => toast('无法打开微信，请稍后重试')
  if (!link) toast('客服暂未配置')
  else if (isWecomServiceLink(link)) openWecomService(link, apologise)
  else openUrl(link).catch(apologise)
}
