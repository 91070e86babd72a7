import { openAppSettings } from '@/kit/host/permissions'
import { showModal } from '@/kit/messages'
import { toast } from '@/tamsel/helper/toast'
import { type LocationResult, locateForeground } from '@/tamsel/platform/location'
import { reportAuthorizedLocation } from '@/tamsel/platform/location/report'
import { useUserStore } from '@/tamsel/stores/user'

type Texts = Partial<Record<LocationResult['status'], string>>

const TOASTS: Texts = {
  timeout: '定位超时，请稍后重试',
  // Also without a question, for a week after a "暂不使用".
  cancelled: '已取消定位，可继续使用其他功能',
  denied: '已取消定位，可继续使用其他功能',
  failed: '暂时无法定位，请检查系统定位服务',
}

/** What only the system's settings can mend. */
const SETTINGS_ADVICE: Texts = {
  blocked: '定位权限未开启或已被永久拒绝。您仍可使用其他功能，也可以前往系统设置开启前台定位权限。',
  disabled: '系统定位服务已关闭。您仍可使用其他功能，也可以前往系统设置开启定位服务。',
}

async function explain(status: LocationResult['status']) {
  const [text, content] = [TOASTS[status], SETTINGS_ADVICE[status]]
  if (text) toast(text)
  if (!content) return
  const { confirm } = await showModal({ title: '无法获取位置', content, confirmText: '去设置', cancelText: '暂不使用' })
  if (confirm) openAppSettings()
}

/** The member's position; without one the member has been told why. Only a fresh fix is reported. */
export async function locateForPickup() {
  const { status, location } = await locateForeground({ purpose: 'pickup-store' })
  if (!location) return void (await explain(status))
  if (status === 'located' && useUserStore().isLogin) void reportAuthorizedLocation(location)
  return { latitude: location.latitude, longitude: location.longitude }
}
