import { reactive, shallowRef } from 'vue'
import { onLoad } from '@/kit/pages'
import { peekStorage, removeStorage } from '@/kit/storage'
import {
  AUTH_ERROR,
  SMS_SCENE,
  type WechatMobileCheck,
  wechatCheckMobile,
  wechatComplete,
} from '@/tamsel/api/member/auth'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { useForm } from '@/tamsel/composables/use-form'
import { useSmsCode } from '@/tamsel/composables/use-sms-code'
import { toast } from '@/tamsel/helper/toast'
import { endErrand, errandUnderWay } from '@/tamsel/platform/provider/wechat-browser'
import { type Answer, answerOf, isSuccess } from '@/tamsel/request'
import { restartOn } from '@/tamsel/router'
import { HOME_PAGE, LOGIN_PAGE } from '@/tamsel/router/paths'
import { accountRules, emptyAccountForm } from '../account-form'

export const LONGEST_INVITE_CODE = 8
const TICKET_KEY = 'wechat-bind-ticket'
const EXPIRY_KEY = 'wechat-bind-expire-at'

function forgetTicket() {
  removeStorage(TICKET_KEY)
  removeStorage(EXPIRY_KEY)
}

/**
 * Ties a WeChat authorisation, held as a ticket, to a mobile number: first the number is checked, then proven. With
 * somebody else's ticket that would open the member's account to them, so one in the address counts only while this
 * phone has a WeChat sign-in under way.
 */
export function useWechatBind(query: { bindTicket?: string; state?: string; mobile?: string }) {
  const ownTicket = errandUnderWay(query.state) && query.bindTicket
  const bindTicket = ownTicket || peekStorage<string>(TICKET_KEY)
  const { form, errors, validate, reset } = useForm(
    () => emptyAccountForm(query.mobile),
    accountRules('请输入正确的短信验证码', LONGEST_INVITE_CODE),
  )
  /** What the backend says of the number; nothing in the first step. */
  const checked = shallowRef<WechatMobileCheck>()
  const sms = reactive(useSmsCode())
  const { leave, leaveAfter, isLeaving } = useExit()

  function expire() {
    forgetTicket()
    toast('微信授权已失效，请重新授权')
    leaveAfter(500, { path: LOGIN_PAGE })
  }

  async function withTicket<Data>(call: Promise<Answer<Data>>) {
    const answer = await answerOf(call)
    if (answer && answer.code === AUTH_ERROR.BIND_TICKET_EXPIRED) expire()
    return answer
  }

  async function checkMobile() {
    if (!validate('mobile', 'isAgreed')) return
    const { mobile } = form
    const answer = await withTicket(wechatCheckMobile(bindTicket, mobile))
    if (!isSuccess(answer)) return
    form.mobile = mobile
    checked.value = { status: answer.data?.status, showInviteCode: answer.data?.showInviteCode === true }
  }

  async function bind() {
    if (!validate()) return
    const { mobile, code, inviteCode } = form
    const answer = await withTicket(wechatComplete({ bindTicket, mobile, code, inviteCode: inviteCode || undefined }))
    if (!isSuccess(answer)) return
    forgetTicket()
    endErrand()
    removeStorage('returnUrl')
    leave(() => restartOn(HOME_PAGE))
  }

  const { run: submit, busy: isSubmitting } = useAction(async () => {
    if (!isLeaving.value) await (checked.value ? bind() : checkMobile())
  })

  const sendCode = () => sms.send(form.mobile, SMS_SCENE.WECHAT_BIND)

  function changeMobile() {
    checked.value = undefined
    reset('code', 'inviteCode')
    sms.reset()
  }

  onLoad(() => {
    const expiry = Number(peekStorage(EXPIRY_KEY)) || 0
    if (!bindTicket || (expiry !== 0 && expiry <= Date.now())) expire()
  })

  return { form, errors, checked, sms, isSubmitting, submit, sendCode, changeMobile }
}
