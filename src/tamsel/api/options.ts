// The option sets that API modules share. Whatever a set leaves out keeps the request layer's default.

export const LOGIN = { auth: true } as const
export const NO_LOADING = { showLoading: false } as const
/** Neither a loading indicator nor an error toast: the caller tells the user, or nobody needs to know. */
export const SILENT = { showLoading: false, showError: false } as const
export const LOGIN_NO_LOADING = { ...LOGIN, ...NO_LOADING } as const
export const LOGIN_SILENT = { ...LOGIN, ...SILENT } as const

/** The body carries a request number, which the backend does once. Without an answer it is sent again at once, silently. */
export const NUMBERED = { isNumbered: true } as const

/** Toasts this text once the backend has answered success. */
export const success = (successMsg: string) => ({ showSuccess: true, successMsg })

/** Says what is going on while the call runs, and that it worked: `narrated('登录中', '登录成功')`. */
export const narrated = (loadingMsg: string, successMsg: string) => ({ loadingMsg, ...success(successMsg) })
