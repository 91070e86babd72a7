import { isOnline } from '@/kit/device'
import { offerStorage } from '@/kit/storage'
import { getTenantId, type Id } from '@/tamsel/request'
import { error } from '@/tamsel/router'
import { useAppStore } from '@/tamsel/stores/app'
import { useSysStore } from '@/tamsel/stores/sys'
import { useUserStore } from '@/tamsel/stores/user'

/** A missing network or template opens the error page, and the initialisation goes on behind it. */
export async function fillStores(templateId?: Id) {
  const [app, user] = [useAppStore(), useUserStore()]
  if (!isOnline()) await error('NetworkError')
  offerStorage('tenant-id', getTenantId())
  const template = await app.loadTemplate(templateId)
  if (template !== 'loaded') await error(template === 'missing' ? 'TemplateError' : 'NetworkError')
  app.applyLocalDefaults()
  useSysStore().setTheme()
  const hadSession = user.isLogin
  await user.restoreNativeSession()
  if (user.isLogin) void (hadSession ? user.resume() : user.loginAfter())
}
