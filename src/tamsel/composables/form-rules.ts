// The rules for account fields, wherever they are asked for.
import { digitsOf, isValidMobile, phoneDigitsOf } from '@/tamsel/helper/text'
import { required, satisfying } from './use-form'

/** What the login page's field takes. */
export const LONGEST_PASSWORD = 16

const isSoundPassword = (password: string) =>
  password.length <= LONGEST_PASSWORD && /^[a-z\d]+\S{5,12}$/i.test(password) && !/^(\d+|[a-z]+)$/i.test(password)

export const mobileRule = [required('请输入手机号'), satisfying(isValidMobile, '手机号码格式不正确')]
/** For signing in. Who came through WeChat has the digits of an SMS code as their first password. */
export const knownPasswordRule = [required('请输入密码')]
/** For a new password. */
export const passwordRule = [...knownPasswordRule, satisfying(isSoundPassword, '需包含字母和数字,长度在6-12之间')]
export const codeRule = [required('请输入验证码')]

/** What brings up the right keyboard and the right autofill: `<su-field v-bind="ENTRY.mobile">`. */
export const ENTRY = {
  mobile: {
    type: 'tel',
    inputmode: 'numeric',
    autocomplete: 'tel-national',
    tidy: phoneDigitsOf,
    maxlength: 11,
    placeholder: '请输入手机号',
  },
  code: {
    inputmode: 'numeric',
    autocomplete: 'one-time-code',
    tidy: digitsOf,
    maxlength: 6,
    placeholder: '请输入验证码',
  },
  password: { type: 'password', autocomplete: 'current-password', placeholder: '请输入密码' },
  newPassword: { type: 'password', autocomplete: 'new-password', placeholder: '请输入密码' },
} as const
