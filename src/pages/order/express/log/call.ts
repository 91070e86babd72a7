import { setClipboardText } from '@/kit/clipboard'
import { getDeviceInfo, makePhoneCall } from '@/kit/device'
import { sleep } from '@/tamsel/helper/async'
import { toast, toastSuccess } from '@/tamsel/helper/toast'

/** One toast replaces another, so the reason gets a moment to be read. */
const REASON_MS = 1200

async function copyInstead(phoneNumber: string, reason: string) {
  toast(reason)
  // At once: a clipboard takes text only close to the tap.
  const [copy] = await Promise.allSettled([setClipboardText(phoneNumber), sleep(REASON_MS)])
  if (copy.status === 'fulfilled') toastSuccess('已复制到剪贴板')
  else toast('复制失败')
}

export async function callOrCopy(phoneNumber: string) {
  if (!phoneNumber) return
  if (getDeviceInfo().platform === 'devtools') return copyInstead(phoneNumber, '真机才可拨打电话')
  try {
    await makePhoneCall(phoneNumber)
  } catch (error) {
    console.warn('[Express] 拨号失败', error)
    await copyInstead(phoneNumber, '拨号失败，请手动拨打')
  }
}
