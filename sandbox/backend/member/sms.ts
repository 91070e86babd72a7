// Everything that an SMS code proves. The code is always 123456, but only once one has been sent for that purpose.
import { type Member, members } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import { nextId, type World, worldState } from '../core/world'
import { spendCaptcha } from '../system/captcha'
import { memberWithMobile, signIn } from './auth'
import { enrol, memberWithInviteCode } from './lineage'

const SMS_CODE = '123456'
const CODE_LIFE_MS = 10 * 60_000

/**
 * A code is stored under its scene, so one sent for LOGIN does not pass for CHANGE_PASSWORD.
 */
export const SCENE = { LOGIN: 1, CHANGE_MOBILE: 2, CHANGE_PASSWORD: 3, RESET_PASSWORD: 4, REGISTER: 5, WECHAT_BIND: 17 }

type Credentials = { mobile: string; code: string; inviteCode?: string }

/** "<scene> <mobile>" → when the code was sent. */
const sentCodes = worldState(() => new Map<string, number>())

/**
 * The code is used up only when both checks pass, so a mistyped one can be entered again. After
 * that the same code is refused until another is sent.
 */
export function spendSmsCode(world: World, scene: number, mobile: string, code: string) {
  const key = `${scene} ${mobile}`
  const sentAt = sentCodes(world).get(key)
  if (sentAt === undefined || code !== SMS_CODE) refuse(1002014000, '验证码不正确')
  // A code still counts at exactly ten minutes and fails one millisecond later.
  if (world.now() - sentAt > CODE_LIFE_MS) refuse(1002014001, '验证码已过期')
  sentCodes(world).delete(key)
}

/**
 * Builds a member with empty assets, adds them to the world and gives them their place in the
 * lineage. Id 10020 with mobile 13912345678 becomes 用户5678 with invite code V10020.
 */
export function createMember(world: World, mobile: string, given: { nickname?: string; inviteCode?: string } = {}) {
  const { nickname = `用户${mobile.slice(-4)}`, inviteCode } = given
  const id = nextId(world)
  const assets = { point: 0, energyAssets: { computeAvailable: '0' }, earning: { diamond: 0 } }
  const user = { id, nickname, avatar: '', mobile, tid: '1', userInviteCode: `V${id}`, ...assets }
  // With `password` null the password login refuses this member until `setPassword` has run.
  const member = { id, user, password: null, disabled: false, wallet: { balance: 0 } }
  members(world).push(member)
  // An unknown invite code passes silently here and leaves the member without an inviter; callers
  // that must refuse it call `checkInviteCode` first.
  enrol(world, member, memberWithInviteCode(world, inviteCode))
  return member
}

/**
 * The invite code is optional: a missing or empty one passes.
 */
export function checkInviteCode(world: World, inviteCode: string | undefined) {
  if (inviteCode && !memberWithInviteCode(world, inviteCode)) refuse(1004003011, '邀请码不存在')
}

const registered = (world: World, mobile: string) =>
  memberWithMobile(world, mobile) ?? refuse(1004001001, '手机号未注册，请先完成注册')

function checkUnregistered(world: World, mobile: string) {
  if (memberWithMobile(world, mobile)) refuse(1004003010, '该手机号已注册')
}

export function setPassword(member: Member, password: string) {
  member.password = password
  // Makes a new object, so flags such as `realName` survive the change.
  member.user.verification = Object.assign({}, member.user.verification, { password: true })
  return true
}

function sendCode({ world, body }: Call<{ mobile: string; scene: number; captchaVerification: string }>) {
  const { mobile, scene } = body
  spendCaptcha(world, body.captchaVerification)
  if (!/^1\d{10}$/.test(mobile)) refuse(400, '手机号格式不正确')
  // Refused before sending, so nobody receives a code that the operation itself would turn down. A
  // LOGIN code is sent to an unregistered number too; `sms-login` refuses it later.
  if (scene === SCENE.REGISTER || scene === SCENE.CHANGE_MOBILE) checkUnregistered(world, mobile)
  if (scene === SCENE.RESET_PASSWORD) registered(world, mobile)
  // The key must have the same form as in `spendSmsCode`. Sending again overwrites the time and
  // starts the ten minutes anew.
  sentCodes(world).set(`${scene} ${mobile}`, world.now())
  console.info(`[SMS] ${mobile}: ${SMS_CODE}`)
  return true
}

export default defineArea({
  operations: {
    'POST /member/auth/send-sms-code': sendCode,
    'POST /member/auth/v2/send-sms-code': sendCode,

    'POST /member/auth/v2/sms-login'({ world, body: { mobile, code } }: Call<Credentials>) {
      const member = registered(world, mobile)
      spendSmsCode(world, SCENE.LOGIN, mobile, code)
      return signIn(world, member)
    },

    'POST /member/auth/v2/register'({ world, body: { mobile, code, inviteCode } }: Call<Credentials>) {
      checkUnregistered(world, mobile)
      checkInviteCode(world, inviteCode)
      // Spent after the other checks, so a wrong invite code does not cost the caller their SMS
      // code.
      spendSmsCode(world, SCENE.REGISTER, mobile, code)
      return signIn(world, createMember(world, mobile, { inviteCode }))
    },

    'POST /member/user/forgot-password'({
      world,
      body,
    }: Call<{ mobile: string; password: string; confirmPassword: string; smsCode: string }>) {
      const member = registered(world, body.mobile)
      if (body.password !== body.confirmPassword) refuse(400, '两次输入的密码不一致')
      spendSmsCode(world, SCENE.RESET_PASSWORD, body.mobile, body.smsCode)
      return setPassword(member, body.password)
    },

    'PUT /member/user/update-password'({ world, member, body }: Call<{ code: string; password: string }>) {
      // The number comes from the member's record and not from the body, so the code must have
      // been sent to their current mobile.
      spendSmsCode(world, SCENE.CHANGE_PASSWORD, member.user.mobile, body.code)
      return setPassword(member, body.password)
    },

    'PUT /member/user/update-mobile'({ world, member, body: { mobile, code } }: Call<Credentials>) {
      // Checked again although sending did so, because somebody may have registered the number in
      // the meantime.
      checkUnregistered(world, mobile)
      spendSmsCode(world, SCENE.CHANGE_MOBILE, mobile, code)
      member.user.mobile = mobile
      return true
    },
  },
})
