import { reactive, ref } from 'vue'
import { showModal } from '@/kit/messages'
import { offerStorage } from '@/kit/storage'
import { AUTH_ERROR, registerV2, SMS_SCENE, smsLoginV2 } from '@/tamsel/api/member/auth'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { useForm } from '@/tamsel/composables/use-form'
import { useSmsCode } from '@/tamsel/composables/use-sms-code'
import { toast } from '@/tamsel/helper/toast'
import { succeeds } from '@/tamsel/request'
import { restartOn } from '@/tamsel/router'
import { inviteCodeOf } from '@/tamsel/router/invite'
import { HOME_PAGE } from '@/tamsel/router/paths'
import { accountRules, emptyAccountForm } from '../account-form'
import { useInviter } from './use-inviter'

export const LONGEST_INVITE_CODE = 32
const WITHOUT_CODE = { title: '温馨提示', content: '当前没有填写邀请码，是否继续注册？', confirmText: '继续注册' }

/** Registers an invited person, or signs in one who turns out to have an account. */
export function useInviteForm(query: { mobile?: string; inviteCode?: string }) {
  const mode = ref<'register' | 'login'>('register')
  const rules = accountRules('请输入正确的验证码', LONGEST_INVITE_CODE)
  const { form, errors, validate, reset } = useForm(() => emptyAccountForm(query.mobile, inviteCodeOf(query)), {
    ...rules,
    inviteCode: [...rules.inviteCode, () => inviter.fault()],
  })
  const inviter = useInviter(() => form.inviteCode)
  const sms = reactive(useSmsCode())
  const { leaveAfter, isLeaving } = useExit()

  if (form.inviteCode) offerStorage('inviteH5Code', form.inviteCode)

  function switchMode(next: typeof mode.value) {
    mode.value = next
    reset('code')
    sms.reset()
  }

  async function sendInviteSmsCode() {
    if (!validate('mobile', 'isAgreed')) return
    const answer = await sms.send(form.mobile, mode.value === 'login' ? SMS_SCENE.LOGIN : SMS_SCENE.REGISTER)
    if (!answer || Number(answer.code) !== AUTH_ERROR.MOBILE_ALREADY_REGISTERED) return
    switchMode('login')
    toast('该手机号已注册，请先登录')
  }

  const { run: send, busy: isSubmitting } = useAction(async () => {
    const credentials = { mobile: form.mobile, code: form.code }
    const inviteCode = inviter.preview?.userInviteCode
    const call = mode.value === 'login' ? smsLoginV2(credentials) : registerV2({ ...credentials, inviteCode })
    if (await succeeds(call)) leaveAfter(500, () => restartOn(HOME_PAGE))
  })

  const { run: submitInviteForm } = useAction(async () => {
    const isLogin = mode.value === 'login'
    if (isLeaving.value || !(isLogin ? validate('mobile', 'isAgreed', 'code') : validate())) return
    if (isLogin || form.inviteCode || (await showModal(WITHOUT_CODE)).confirm) await send()
  })

  return { form, errors, mode, inviter, sms, isSubmitting, switchMode, sendInviteSmsCode, submitInviteForm }
}
