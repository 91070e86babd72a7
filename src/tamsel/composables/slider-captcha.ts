import { shallowReactive } from 'vue'

/** The app's one captcha request. The `s-slider-captcha` of the uppermost page answers it. */
export const sliderCaptchaState = shallowReactive<{
  visible: boolean
  requestId: number
  resolve?: (captchaVerification: string) => void
}>({ visible: false, requestId: 0 })

/** Resolves the `captchaVerification`; the empty text when the user gives up, or when a captcha is open already. */
export function requestSliderCaptcha() {
  if (sliderCaptchaState.visible) return Promise.resolve('')
  return new Promise<string>(resolve => {
    Object.assign(sliderCaptchaState, { visible: true, requestId: sliderCaptchaState.requestId + 1, resolve })
  })
}

export function settleSliderCaptcha(captchaVerification = '') {
  const { resolve } = sliderCaptchaState
  Object.assign(sliderCaptchaState, { visible: false, resolve: undefined })
  resolve?.(captchaVerification)
}
