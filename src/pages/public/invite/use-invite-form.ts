import { reactive, ref } from 'vue'
import { showModal } from '@/kit/messages'
import { reLaunch } from '@/kit/pages'
import { offerStorage } from '@/kit/storage'
import { AUTH_ERROR, registerV2, SMS_SCENE, smsLoginV2 } from '@/tamsel/api/member/auth'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { useSmsCode } from '@/tamsel/composables/use-sms-code'
import { toast } from '@/tamsel/helper/toast'
import { succeeds } from '@/tamsel/request'
import { reportFailedMove } from '@/tamsel/router'
import { HOME_PAGE } from '@/tamsel/router/paths'
import { inviteCodeOf } from '@/tamsel/router/return-targets'
import { agreementFault, emptyAccountForm, inviteLengthFault, isSmsCode, mobileFault, passes } from '../account-form'
import { useInviter } from './use-inviter'

export const LONGEST_INVITE_CODE = 32
const WITHOUT_CODE = { title: '温馨提示', content: '当前没有填写邀请码，是否继续注册？', confirmText: '继续注册' }

export const startAtHome = () => reLaunch(HOME_PAGE).catch(reportFailedMove)

/** Registers an invited person, or signs in one who turns out to have an account. */
export function useInviteForm(query: { mobile?: string; inviteCode?: string }) {
  const form = reactive(emptyAccountForm(query.mobile, inviteCodeOf(query)))
  const mode = ref<'register' | 'login'>('register')
  const isAgreed = ref(false)
  const inviter = useInviter(() => form.inviteCode)
  const sms = reactive(useSmsCode())
  const { leaveAfter, isLeaving } = useExit()

  if (form.inviteCode) offerStorage('inviteH5Code', form.inviteCode)

  const maySend = () => passes(mobileFault(form.mobile), agreementFault(isAgreed.value))

  function switchMode(next: typeof mode.value) {
    mode.value = next
    form.code = ''
    sms.reset()
  }

  async function sendInviteSmsCode() {
    if (!maySend()) return
    const answer = await sms.send(form.mobile, mode.value === 'login' ? SMS_SCENE.LOGIN : SMS_SCENE.REGISTER)
    if (!answer || Number(answer.code) !== AUTH_ERROR.MOBILE_ALREADY_REGISTERED) return
    switchMode('login')
    toast('该手机号已注册，请先登录')
  }

  const { run: send, busy: isSubmitting } = useAction(async () => {
    const credentials = { mobile: form.mobile, code: form.code }
    const inviteCode = inviter.preview?.userInviteCode
    const call = mode.value === 'login' ? smsLoginV2(credentials) : registerV2({ ...credentials, inviteCode })
    if (await succeeds(call)) leaveAfter(500, startAtHome)
  })

  async function mayRegister() {
    if (!form.inviteCode) return (await showModal(WITHOUT_CODE)).confirm
    return passes(inviteLengthFault(form.inviteCode, LONGEST_INVITE_CODE), inviter.fault())
  }

  const { run: submitInviteForm } = useAction(async () => {
    if (isLeaving.value || !maySend() || !passes(!isSmsCode(form.code) && '请输入正确的验证码')) return
    if (mode.value === 'login' || (await mayRegister())) await send()
  })

  return { form, mode, isAgreed, inviter, sms, isSubmitting, switchMode, sendInviteSmsCode, submitInviteForm }
}
