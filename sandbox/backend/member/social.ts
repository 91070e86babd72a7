// Accounts at WeChat, Alipay and Apple. The simulated phone's codes read "<account>.<anything>".
import { randomUUID } from 'node:crypto'
import { type Member, members } from '../core/accounts'
import { type Call, defineArea, Envelope, findById, refuse } from '../core/area'
import { type World, worldState } from '../core/world'
import { memberWithMobile, signIn } from './auth'
import { checkInviteCode, createMember, SCENE, setPassword, spendSmsCode } from './sms'

/**
 * These type numbers also begin each openid, so changing one would detach the links stored under
 * it.
 */
const WECHAT = 32
const ALIPAY = 40
const APPLE = 50
const NICKNAMES: Record<number, string> = { [WECHAT]: '微信用户', [ALIPAY]: '支付宝用户', [APPLE]: 'Apple 用户' }
const TICKET_LIFE_MS = 10 * 60_000
/** No mini program stands behind the stand-in, so its code is a PNG of one pixel. */
const MINI_PROGRAM_CODE = 'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGP4DwABAQEAsTj2FAAAAABJRU5ErkJggg=='

const SUBSCRIBE_TEMPLATES = [
  { id: 'tpl-order-shipped', title: '订单发货通知' },
  { id: 'tpl-order-refunded', title: '订单退款通知' },
  { id: 'tpl-group-result', title: '拼团结果通知' },
]

type Grant = { type: number; code: string }

/** openid → the member it is linked to. */
const links = worldState(world => {
  // Member 10001 starts linked to all three types, as "32-lin", "40-lin" and "50-lin". If the
  // world has no such member, there are no links.
  const lin = findById(members(world), 10001)
  return new Map<string, Member>(lin ? [WECHAT, ALIPAY, APPLE].map(type => [`${type}-lin`, lin]) : [])
})

/** Held by a WeChat account that still has to name its mobile number. */
const tickets = worldState(() => new Map<string, { openid: string; expiresTime: number }>())

/**
 * Type 32 with code "lin.abc" gives "32-lin". What follows the dot is ignored, so one account gets
 * the same openid from different codes.
 */
function openidOf({ type, code }: Grant) {
  const account = /^(\w+)\./.exec(code)?.[1] ?? refuse(1002018000, '授权已失效，请重新授权')
  return `${type}-${account}`
}

/** A mini program's grant of a phone number reads "<number>.<anything>". */
const grantedMobile = (code: string) => /^(1\d{10})\./.exec(code)?.[1] ?? refuse(1002018003, '获得手机号失败')

/**
 * Searches the links backwards, from member to openid. The template turns the type into text, so a
 * string from the query and a number from the body both work.
 */
const linkedOpenid = (world: World, member: Member, type: unknown) =>
  [...links(world)].find(([openid, owner]) => owner === member && openid.startsWith(`${type}-`))?.[0]

/** An account that nobody has linked becomes a new member, without a mobile number. */
function signInWith(world: World, grant: Grant) {
  const openid = openidOf(grant)
  const member = links(world).get(openid) ?? createMember(world, '', { nickname: NICKNAMES[grant.type] })
  // Linked before `signIn` can refuse. For a known account this writes the same link again.
  links(world).set(openid, member)
  return { ...signIn(world, member), openid }
}

/**
 * These logins answer with an envelope of their own that also has an `error` field, while
 * `social-login` returns the plain data.
 */
const thirdLogin = (world: World, grant: Grant) =>
  new Envelope({ code: 0, msg: '', error: 0, data: signInWith(world, grant) })

/**
 * Only reads the ticket, so one ticket serves both the mobile check and the completion until it
 * expires.
 */
function ticketHolder(world: World, bindTicket: string) {
  const ticket = tickets(world).get(bindTicket)
  return ticket && ticket.expiresTime > world.now() ? ticket.openid : refuse(1004003012, '微信授权已失效，请重新授权')
}

export default defineArea({
  operations: {
    'POST /member/auth/social-login': ({ world, body }: Call<Grant>) => signInWith(world, body),

    'POST /member/auth/wechat/login': ({ world, body }: Call<{ payload: string }>) =>
      thirdLogin(world, { type: WECHAT, code: JSON.parse(decodeURIComponent(body.payload)).code }),

    'POST /member/auth/apple/login': ({ world, body }: Call<{ payload: { identityToken: string } }>) =>
      thirdLogin(world, { type: APPLE, code: body.payload.identityToken }),

    'POST /member/auth/weixin-mini-app-login'({ world, body }: Call<{ phoneCode: string; loginCode: string }>) {
      // Both codes are read before anyone is looked up or created, so a bad login code leaves no
      // new member behind.
      const [mobile, openid] = [grantedMobile(body.phoneCode), openidOf({ type: WECHAT, code: body.loginCode })]
      const member = memberWithMobile(world, mobile) ?? createMember(world, mobile)
      // An existing link stays with its owner. The session belongs to the holder of the mobile
      // number, even if the WeChat account is linked to someone else.
      if (!links(world).has(openid)) links(world).set(openid, member)
      return { ...signIn(world, member), openid }
    },

    'PUT /member/user/update-mobile-by-weixin'({ world, member, body }: Call<{ code: string }>) {
      const mobile = grantedMobile(body.code)
      // A number that nobody has falls back to the member and passes, as does the member's own.
      // Only another holder is refused.
      if ((memberWithMobile(world, mobile) ?? member) !== member) refuse(1004001002, '手机号已经被使用')
      member.user.mobile = mobile
      return true
    },

    'GET /member/social-user/get-subscribe-template-list': () => SUBSCRIBE_TEMPLATES,

    'POST /member/auth/wechat/prepare'({ world, body }: Call<Grant>) {
      const openid = openidOf(body)
      const member = links(world).get(openid)
      // Signs in at once only if the linked member has a mobile number. A member without one gets
      // a ticket, just like an account that is not linked.
      if (member?.user.mobile) return { login: signIn(world, member) }
      const bindTicket = randomUUID()
      tickets(world).set(bindTicket, { openid, expiresTime: world.now() + TICKET_LIFE_MS })
      return { bindTicket }
    },

    'POST /member/auth/wechat/check-mobile'({ world, body }: Call<{ bindTicket: string; mobile: string }>) {
      // Called only for its refusal; the openid is not needed yet.
      ticketHolder(world, body.bindTicket)
      const isNew = !memberWithMobile(world, body.mobile)
      return { status: isNew ? 'UNREGISTERED' : 'REGISTERED', showInviteCode: isNew }
    },

    'POST /member/auth/wechat/complete'({
      world,
      body: { bindTicket, mobile, code, inviteCode },
    }: Call<{ bindTicket: string; mobile: string; code: string; inviteCode?: string }>) {
      const openid = ticketHolder(world, bindTicket)
      checkInviteCode(world, inviteCode)
      // The ticket and the invite code are checked first, so a refusal there leaves the SMS code
      // usable.
      spendSmsCode(world, SCENE.WECHAT_BIND, mobile, code)
      const known = memberWithMobile(world, mobile)
      // The invite code counts only for a new member; a known one keeps their inviter.
      const member = known ?? createMember(world, mobile, { inviteCode })
      if (!known) setPassword(member, code)
      // Replaces an earlier link, such as that of a member created by a social login without a
      // mobile number.
      links(world).set(openid, member)
      // Deleted last, so after a wrong SMS code the same ticket can be used again.
      tickets(world).delete(bindTicket)
      return signIn(world, member)
    },

    'GET /member/social-user/get'({ world, member, query }) {
      const openid = linkedOpenid(world, member, query.type)
      // Gives undefined when no account of this type is linked.
      return openid && { openid, nickname: member.user.nickname, avatar: member.user.avatar }
    },

    'POST /member/social-user/bind'({ world, member, body }: Call<Grant>) {
      const openid = openidOf(body)
      // An account without an owner counts as the member's own, so only somebody else's is
      // refused.
      if ((links(world).get(openid) ?? member) !== member) refuse(1002018001, '该账号已绑定其他用户')
      // The member's earlier account of this type makes way for the new one. Binding the same
      // account again removes the link and puts it back.
      links(world).delete(linkedOpenid(world, member, body.type) ?? '')
      links(world).set(openid, member)
      return openid
    },

    'POST /member/social-user/wxa-qrcode': ({ member, body }: Call<{ path: string; scene: string }>) =>
      member && body.path && body.scene ? MINI_PROGRAM_CODE : refuse(400, '请求参数不正确'),

    'DELETE /member/social-user/unbind': ({ world, member, body }: Call<{ openid: string }>) =>
      links(world).get(body.openid) === member
        ? links(world).delete(body.openid)
        : refuse(1002018002, '尚未绑定该账号'),
  },
})
