// A run is started, its face check is finished on the phone or in Alipay, and only then does confirming it verify.
import { randomUUID } from 'node:crypto'
import type { AlipayRealnameStart, RealnameRequest, RealnameVerification } from '@/tamsel/api/member/user'
import { type Member, memberState } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import { clockText } from '../core/clock'
import { type World, worldState } from '../core/world'
import { isRealNameVerified } from './user'

const RUN_LIFE_SECONDS = 1800
const DAY_MS = 86_400_000

type Method = 'liveness' | 'alipay'

/**
 * One attempt at verification, stored under its `certifyId`. Confirming must come from the same
 * member, by the same method and with the same `requestId` as the start.
 */
interface Run {
  member: Member
  method: Method
  requestId: string
  /** Name and number are never kept whole. */
  masked: { maskedName: string; maskedIdCard: string }
  expiresAt: number
  /**
   * Starts as false, and only the `finishFaceCheck` control sets it.
   */
  isFaceChecked: boolean
}

const runs = worldState(() => new Map<string, Run>())

/**
 * Keeps the first character of the name, so 王小明 becomes 王**. An 18-character number keeps its
 * first 3 and last 4 around 11 stars, which gives 18 again. Spreading the name keeps characters
 * outside the basic plane whole.
 */
const masked = (name: string, idCard: string) => ({
  maskedName: [...name].map((character, index) => (index === 0 ? character : '*')).join(''),
  maskedIdCard: idCard.slice(0, 3) + '*'.repeat(11) + idCard.slice(-4),
})

/** Until a run replaces it, this is what a member who was seeded as verified has given. */
const identityOf = memberState((world, { id, user }) => ({
  ...masked(user.nickname, `330${id}`),
  authenticatedAt: clockText(world.createdAt - 96 * DAY_MS),
}))

const statusOf = (world: World, member: Member): RealnameVerification =>
  isRealNameVerified(member)
    ? { isAuthenticated: true, status: 'AUTHENTICATED', ...identityOf(world, member) }
    : { isAuthenticated: false, status: 'UNAUTHENTICATED' }

/**
 * Both methods start here and differ only in the device information that liveness needs. Nothing
 * about the member changes yet.
 */
function start(method: Method, { world, member, body }: Call<RealnameRequest>) {
  const { name, idCard, requestId, metaInfo } = body
  // Seventeen digits and then a digit or X in either case; the check digit is not worked out.
  if (!name || !requestId || !/^\d{17}[\dX]$/i.test(idCard)) refuse(400, '姓名或身份证号码不正确')
  if (method === 'liveness' && !metaInfo) refuse(400, '缺少设备信息')
  // Any number with this ending gets the refusal, so the case of a card already in use can be
  // brought about at will.
  if (idCard.endsWith('4444')) refuse(1004020001, '该身份证已被其他账号认证')

  const certifyId = randomUUID().replaceAll('-', '')
  const expiresAt = world.now() + RUN_LIFE_SECONDS * 1000
  runs(world).set(certifyId, {
    member,
    method,
    requestId,
    masked: masked(name, idCard),
    expiresAt,
    isFaceChecked: false,
  })
  return { certifyId }
}

/**
 * The method is fixed when the operation is defined, so a run started for Alipay cannot be
 * confirmed through the liveness path.
 */
const confirming =
  (method: Method) =>
  ({ world, member, params, body }: Call<{ requestId: string }>): RealnameVerification => {
    const run = runs(world).get(params.certifyId ?? '')
    // An unknown id leaves `run` undefined, which fails the first comparison, so the later ones
    // always have a run to read.
    if (run?.member !== member || run.method !== method || run.requestId !== body.requestId)
      refuse(1004020002, '认证记录不存在')
    // Comes before the expiry check, so repeating a successful confirmation still succeeds after
    // the run's 30 minutes.
    if (isRealNameVerified(member)) return { ...statusOf(world, member), alreadyAuthenticated: true }
    if (run.expiresAt <= world.now()) refuse(1004020003, '认证已过期，请重新发起')

    // Without a passed face check the answer is just the current status. The run stays, so
    // confirming can be tried again until it expires.
    if (run.isFaceChecked) {
      // Copies the other flags, such as `password`, into a new object and works for a member who
      // has none yet.
      member.user.verification = Object.assign({}, member.user.verification, { realName: true })
      Object.assign(identityOf(world, member), run.masked, { authenticatedAt: clockText(world.now()) })
    }
    return statusOf(world, member)
  }

export default defineArea({
  operations: {
    'GET /member/user/realname-verifications/current': ({ world, member }) => statusOf(world, member),

    'POST /member/user/realname-verifications': (call: Call<RealnameRequest>) => start('liveness', call),
    'POST /member/user/realname-verifications/:certifyId/confirm': confirming('liveness'),

    'POST /member/user/alipay-realname-verifications'(call: Call<RealnameRequest>): AlipayRealnameStart {
      const { certifyId } = start('alipay', call)
      const certifyUrl = `https://face.verify.voltara.example/check?certifyId=${certifyId}`
      return { certifyId, certifyUrl, expiresInSeconds: RUN_LIFE_SECONDS }
    },
    'POST /member/user/alipay-realname-verifications/:certifyId/confirm': confirming('alipay'),
  },

  controls: {
    /** The provider reports the face check of this run as passed; of the newest one when none is named. */
    finishFaceCheck(world, { certifyId }: { certifyId?: string }) {
      // A Map keeps the order of insertion, so the last value is the newest run.
      const run = certifyId ? runs(world).get(certifyId) : [...runs(world).values()].at(-1)
      if (!run) throw new Error('There is no such real-name run')
      run.isFaceChecked = true
    },
  },
})
