export const SERVER_TROUBLE = '服务器开小差啦,请稍后再试~'

const STATUS_TEXTS: Record<number, string> = {
  400: '请求错误',
  403: '拒绝访问',
  404: '请求出错',
  408: '请求超时',
  429: '请求频繁, 请稍后再访问',
  500: SERVER_TROUBLE,
  501: '服务未实现',
  502: '网络错误',
  503: '服务不可用',
  504: '网络超时',
  505: 'HTTP 版本不受支持',
}

/** A request that got no envelope. `status` is 0 when no answer came at all. */
export interface Failure {
  status: number
  body: Record<string, unknown>
  timedOut: boolean
}

export const sessionText = (isLogin: boolean) => (isLogin ? '您的登陆已过期' : '请先登录')

export function failureText({ status, body, timedOut }: Failure, isLogin: boolean) {
  if (typeof body.msg === 'string' && body.msg) return body.msg
  if (timedOut) return '请求超时'
  return status === 401 ? sessionText(isLogin) : (STATUS_TEXTS[status] ?? '网络请求出错')
}
