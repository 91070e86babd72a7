// The face check inside the app, which the phone's host runs.
import { confirmRealnameVerification, initRealnameVerification, type RealnameRequest } from '@/tamsel/api/member/user'
import { callRealnameEvent } from '@/tamsel/platform/native-host/realname'
import { forgetPendingAlipayRealname, readPendingAlipayRealname } from './alipay'
import { acceptedData, RunStopped } from './failures'

/** The check has run to its end. Whether the face matched is for the backend to say. */
const FINISHED_CODES = [1000, 2006]

const CAMERA_FAULTS = new Map<unknown, string>([
  ['Z1002', '无法启动相机，请关闭占用相机的应用后重试'],
  ['Z1019', '请开启相机权限后重试'],
  ['Z1020', '相机打开失败，请重启手机后重试'],
  ['Z1021', '相机预览异常，请重启手机后重试'],
])

const STOPS = new Map([
  [1003, '你已取消实名认证'],
  [2002, '网络异常，请检查网络后重试'],
  [2003, '手机时间不正确，请校准后重试'],
])

/** Why the run stops here; nothing when it goes on to be confirmed. */
export function interpretLivenessResult(sdkCode: unknown, sdkSubCode: unknown) {
  const code = Number(sdkCode)
  if (FINISHED_CODES.includes(code)) return undefined
  return CAMERA_FAULTS.get(sdkSubCode) ?? STOPS.get(code) ?? '认证组件异常，请重试'
}

/** Resolves the backend's answer to the confirmation. */
export async function runNativeRealname(request: RealnameRequest) {
  const { requestId } = request
  const { metaInfo } = await callRealnameEvent('realname.metaInfo', { requestId })
  const { certifyId } = acceptedData(await initRealnameVerification({ ...request, metaInfo }))
  // The return from the face check shows the page again, and must not take up an Alipay run that was left unfinished.
  if (readPendingAlipayRealname()) forgetPendingAlipayRealname()

  const { sdkCode, sdkSubCode } = await callRealnameEvent('realname.verify', { requestId, certifyId })
  const stop = interpretLivenessResult(sdkCode, sdkSubCode)
  if (stop) throw new RunStopped('REALNAME_SDK_FAILED', stop)
  return confirmRealnameVerification({ certifyId, requestId })
}
