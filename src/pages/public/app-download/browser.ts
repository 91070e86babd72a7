/** Why this browser cannot take the Android package; nothing when it can. WeChat's own downloads no package at all. */
export function apkObstacle(userAgent: string) {
  if (/micromessenger/i.test(userAgent)) return { guide: true }
  if (/android/i.test(userAgent)) return undefined
  return /iphone|ipad|ipod/i.test(userAgent)
    ? { text: '当前设备为 iOS，请使用 Android 手机下载 APK' }
    : { text: '请使用 Android 手机浏览器打开本页面下载' }
}
