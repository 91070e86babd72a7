import { toast } from '@/tamsel/helper/toast'

/** True: agreed. False: refused. Null: nothing chosen yet. */
export type AgreeStatus = boolean | null

/** Whether the user may go on. If not, they are told why, and `remind` draws their eye to the choice. */
export function hasAgreed(status: AgreeStatus, remind: () => void, refusedText = '您已拒绝协议，无法继续登录') {
  if (status) return true
  remind()
  toast(status === false ? refusedText : '请选择是否同意协议')
  return false
}
