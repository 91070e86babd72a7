import { getAppAuthorizeSetting } from '@/kit/device'
import type { AuthorizeSetting } from '@/kit/host'
import { report, reportPermissions } from '@/tamsel/api/app/device'
import { answerOf } from '@/tamsel/request'

export const isAppAuthorized = (key: keyof AuthorizeSetting) =>
  getAppAuthorizeSetting().then(
    setting => setting[key] === 'authorized',
    () => false,
  )

/** Reports the device and what it has been allowed. The permissions are read, never asked for. */
export async function reportStartupPermissions() {
  await answerOf(report())
  const record = {
    locationPermissionGranted: await isAppAuthorized('locationAuthorized'),
    cameraPermissionGranted: await isAppAuthorized('cameraAuthorized'),
    photoPermissionGranted: await isAppAuthorized('albumAuthorized'),
  }
  await answerOf(reportPermissions(record))
  return record
}
