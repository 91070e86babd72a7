import { reactive, toRef } from 'vue'
import { SMS_SCENE } from '@/tamsel/api/member/auth'
import { mobileRule } from '@/tamsel/composables/form-rules'
import { useSmsCode } from '@/tamsel/composables/use-sms-code'
import { toast } from '@/tamsel/helper/toast'
import { showAuthModal, useModalStore } from '@/tamsel/stores/modal'
import { useUserStore } from '@/tamsel/stores/user'

const SCENES = {
  smsLogin: SMS_SCENE.LOGIN,
  resetPassword: SMS_SCENE.RESET_PASSWORD,
  changeMobile: SMS_SCENE.CHANGE_MOBILE,
  changePassword: SMS_SCENE.CHANGE_PASSWORD,
}

export type SmsScreen = keyof typeof SCENES

/** Kept for the whole app, so that closing the popup does not cut a wait short. */
const readyAt = reactive<Partial<Record<SmsScreen, number>>>({})

/** Nothing when there is none, which is then taken care of, or when the member's record does not come. */
async function ownMobile(screen: SmsScreen) {
  const user = useUserStore()
  const member = user.userInfo.mobile ? user.userInfo : await user.getInfo()
  if (!member || member.mobile) return member?.mobile
  toast('请先绑定手机号')
  if (useModalStore().auth === screen) showAuthModal('changeMobile')
  return undefined
}

export function useAuthSms(screen: SmsScreen) {
  const { send, ...state } = useSmsCode(toRef(readyAt, screen))

  async function sendAuthSmsCode(typed?: string) {
    const mobile = typed ?? (await ownMobile(screen))
    if (mobile === undefined) return
    const fault = mobileRule.map(rule => rule(mobile)).find(Boolean)
    if (fault) toast(fault)
    else await send(mobile, SCENES[screen])
  }

  return { sendAuthSmsCode, ...state }
}
