// While an iOS build is under app-store review, the backend can narrow the app down to the mall.

import { readonly, ref } from 'vue'
import { getAppInfo, getDeviceInfo } from '@/kit/device'
import { isFlagStored, setStorage } from '@/kit/storage'
import { checkIosReviewMode } from '@/tamsel/api/member/config'
import { textOf } from '@/tamsel/helper/text'
import { isApp } from '@/tamsel/platform/name'
import { answerOf } from '@/tamsel/request/answer'

const STORAGE_KEY = 'mall_review_mode_ios'

const REVIEW_ALLOWED_PREFIXES = ['index', 'goods', 'order', 'pay', 'user', 'coupon', 'chat'].map(
  area => `/pages/${area}/`,
)
const REVIEW_ALLOWED_PAGES = [
  '/pages/public/setting',
  '/pages/public/richtext',
  '/pages/public/wechat-bind',
  '/pages/public/register-success',
  '/pages/activity/real-name',
]
export const REVIEW_HIDDEN_ENTRY_CODES = ['CUSTOMER_SERVICE', 'ANNOUNCEMENT', 'REAL_NAME']

const flag = ref(isApp() && isFlagStored(STORAGE_KEY))
export const mallReviewMode = readonly(flag)

export const isReviewModeOff = (mode: unknown = flag.value) => mode !== true

export function isReviewAllowedTarget(target: unknown) {
  const [path = ''] = textOf(target).split('?')
  return REVIEW_ALLOWED_PAGES.includes(path) || REVIEW_ALLOWED_PREFIXES.some(prefix => path.startsWith(prefix))
}

async function askBackend() {
  const { appVersion, appVersionCode } = getAppInfo()
  const answer = await answerOf(checkIosReviewMode({ versionName: appVersion.trim(), versionCode: appVersionCode }))
  if (!answer) throw new Error('no answer')
  if (answer.code !== 0 || typeof answer.data !== 'boolean') return
  flag.value = answer.data
  setStorage(STORAGE_KEY, answer.data)
}

/** Without a clear answer the flag stays as it was, so a build under review stays narrowed while offline. */
export async function refreshReviewMode() {
  if (!isApp() || getDeviceInfo().osName !== 'ios') flag.value = false
  else await askBackend().catch(error => console.warn('[Mall Review] 提审配置刷新失败，继续使用上次结果', error))
  return flag.value
}
