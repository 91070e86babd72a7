// How a run can end short of a verified member, and what the user is then told.
import { fieldsOf } from '@/tamsel/helper/record'
import { BRIDGE_TIMEOUT, BRIDGE_UNAVAILABLE, REALNAME_TIMEOUT_TEXT } from '@/tamsel/platform/native-host/errors'
import { type Answer, isSuccess } from '@/tamsel/request'

/** The request layer has shown the message. */
export class AlreadyReported extends Error {}

/** Its message is written for the user. */
export class RunStopped extends Error {
  constructor(
    readonly code: 'REALNAME_SDK_FAILED' | 'ALIPAY_APP_REQUIRED',
    message: string,
  ) {
    super(message)
  }
}

export function acceptedData<Data>(answer: Answer<Data>) {
  if (!isSuccess(answer)) throw new AlreadyReported()
  return answer.data
}

const HOST_FAILURES = new Map<unknown, string>([
  ['REALNAME_IN_PROGRESS', '认证正在进行中'],
  ['ACTIVITY_UNAVAILABLE', '页面恢复后请重试'],
  ['SDK_START_FAILED', '认证组件启动失败，请重试'],
  ['CAMERA_PERMISSION_REQUIRED', '请在系统设置中开启相机权限后重试'],
  [BRIDGE_TIMEOUT, REALNAME_TIMEOUT_TEXT],
  [BRIDGE_UNAVAILABLE, '认证组件不可用，请更新 App'],
])

/** The toast for a failed submission; nothing when one has been shown. The host's own words are never used. */
export function submissionFailureText(error: unknown) {
  if (error instanceof AlreadyReported) return undefined
  if (error instanceof RunStopped) return error.message
  return HOST_FAILURES.get(fieldsOf(error).code) ?? '实名认证暂不可用，请稍后重试'
}
