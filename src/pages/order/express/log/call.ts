import { getDeviceInfo, makePhoneCall } from '@/kit/device'
import { sleep } from '@/tamsel/helper/async'
import { copyText, toast } from '@/tamsel/helper/toast'

/** One toast replaces another, so the reason gets a moment to be read. */
const REASON_MS = 1200

async function copyInstead(phoneNumber: string, reason: string) {
  toast(reason)
  await sleep(REASON_MS)
  await copyText(phoneNumber, '已复制到剪贴板')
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
