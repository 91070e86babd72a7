import { reactive, toRef } from 'vue'
import { SMS_SCENE } from '@/tamsel/api/member/auth'
import { mobileRule } from '@/tamsel/composables/form-rules'
import { useSmsCode } from '@/tamsel/composables/use-sms-code'
import { toast } from '@/tamsel/helper/toast'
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

async function ownMobile() {
  const user = useUserStore()
  return user.userInfo.mobile || (await user.getInfo())?.mobile || ''
}

export function useAuthSms(screen: SmsScreen) {
  const { send, ...state } = useSmsCode(toRef(readyAt, screen))

  async function sendAuthSmsCode(typed?: string) {
    const mobile = typed ?? (await ownMobile())
    if (typed === undefined && !mobile) return toast('请先绑定手机号')
    const fault = mobileRule.map(rule => rule(mobile)).find(Boolean)
    if (fault) toast(fault)
    else await send(mobile, SCENES[screen])
  }

  return { sendAuthSmsCode, ...state }
}
