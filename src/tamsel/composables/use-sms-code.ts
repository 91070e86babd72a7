import { computed, ref } from 'vue'
import { sendSmsCodeV2 } from '@/tamsel/api/member/auth'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, isSuccess, messageOf } from '@/tamsel/request'
import { requestSliderCaptcha } from './slider-captcha'
import { useAction } from './use-action'
import { useCountdown } from './use-countdown'

const RESEND_AFTER_MS = 60_000

/**
 * The button that asks for an SMS code: the captcha, the request, and a minute's wait before the next one.
 * Pass a `readyAt` of your own for a wait that outlives the component.
 */
export function useSmsCode(readyAt = ref<number>(), { showLoading = true } = {}) {
  const { remaining, isRunning } = useCountdown(readyAt)

  /** Resolves the backend's answer; nothing when no request was made. */
  async function send(mobile: string, scene: number) {
    const captchaVerification = !isRunning.value && (await requestSliderCaptcha())
    if (!captchaVerification) return undefined
    const answer = await answerOf(sendSmsCodeV2(mobile, scene, captchaVerification, { showLoading, showError: false }))
    if (isSuccess(answer)) readyAt.value = Date.now() + RESEND_AFTER_MS
    else toast(messageOf(answer, '验证码发送失败，请稍后重试'))
    return answer
  }

  const { run, busy } = useAction(send)
  return {
    send: run,
    /** For another number or purpose, which need not wait. */
    reset() {
      readyAt.value = undefined
    },
    isSending: busy,
    isWaiting: isRunning,
    buttonText: computed(() => (isRunning.value ? `${remaining.value.totalSeconds}s` : '获取验证码')),
  }
}
