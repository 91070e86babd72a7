// The face check inside Alipay. The app may be ended meanwhile, so the run waits in storage for the user's return.
import { openUrl } from '@/kit/device'
import { appHost } from '@/kit/host'
import { offerStorage, peekStorage, setStorage } from '@/kit/storage'
import {
  confirmAlipayRealnameVerification,
  initAlipayRealnameVerification,
  type RealnameRequest,
  type RealnameRun,
} from '@/tamsel/api/member/user'
import { ALIPAY_WEB_LINK_PREFIX, REALNAME_PROVIDER_DOMAINS } from '@/tamsel/config/partners'
import { sameId } from '@/tamsel/helper/id'
import { withQuery } from '@/tamsel/helper/query'
import { fieldsOf } from '@/tamsel/helper/record'
import { onlyText, textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { type Id, isRefusalCode } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { acceptedData, RunStopped } from './failures'
import { normalizeRealnameStatus } from './status'

interface PendingAlipayRealname extends RealnameRun {
  expiresAt: number
  /** Only their session can confirm the run. */
  memberId: Id
}

const PENDING_KEY = 'mrw_alipay_realname_pending'
const DEFAULT_LIFE_SECONDS = 1800

const HTTPS_HOST = /^https:\/\/([^/?#:]+)(?::443)?(?:[/?#]|$)/i
const DNS_LABEL = /^[a-z\d](?:[a-z\d-]{0,61}[a-z\d])?$/i

/** Browsers drop these or read them as a slash, so the host that was checked would not be the one that is opened. */
const isMisleading = (character: string) => character <= ' ' || character === '\x7f' || character === '\\'

const isProviderHost = (host: string) =>
  host.split('.').every(label => DNS_LABEL.test(label)) &&
  REALNAME_PROVIDER_DOMAINS.some(domain => `.${host}`.toLowerCase().endsWith(`.${domain.toLowerCase()}`))

/** The link that opens this page inside Alipay; the empty text for any page that is not the provider's. */
export function alipayCertifyLink(certifyUrl: unknown) {
  const url = onlyText(certifyUrl)
  const [, host = ''] = HTTPS_HOST.exec(url) ?? []
  return isProviderHost(host) && ![...url].some(isMisleading) ? withQuery(ALIPAY_WEB_LINK_PREFIX, { url }) : ''
}

export const forgetPendingAlipayRealname = () => offerStorage(PENDING_KEY, undefined)

/** The member's own run; nobody's while it is not known yet who has signed in. */
export function readPendingAlipayRealname(): RealnameRun | undefined {
  const stored = fieldsOf(peekStorage(PENDING_KEY))
  const run = { requestId: textOf(stored.requestId), certifyId: textOf(stored.certifyId) }
  if (!run.requestId || !run.certifyId) return undefined
  const isCurrent = Number(stored.expiresAt) > Date.now()
  if (!isCurrent) forgetPendingAlipayRealname()
  return isCurrent && sameId(useUserStore().memberId, textOf(stored.memberId)) ? run : undefined
}

/** Ends once the user has been sent to Alipay. `onStarted` hears that the backend has taken the name and number. */
export async function startAlipayRealname(request: RealnameRequest, onStarted: () => void): Promise<undefined> {
  const user = useUserStore()
  const memberId = user.memberId ?? (await user.getInfo())?.id
  if (!memberId) throw new Error('It is not known yet who has signed in')
  const { certifyId, certifyUrl, expiresInSeconds } = acceptedData(await initAlipayRealnameVerification(request))
  if (!sameId(memberId, user.memberId)) return
  onStarted()

  const link = alipayCertifyLink(certifyUrl)
  if (!link) throw new Error('The certify address is not the provider’s')
  if (!appHost()) throw new RunStopped('ALIPAY_APP_REQUIRED', '请在 App 内使用支付宝认证')

  // Only now: for a run that never left the app, every later show would ask after a result in vain.
  setStorage(PENDING_KEY, {
    requestId: request.requestId,
    certifyId,
    expiresAt: Date.now() + (Number(expiresInSeconds) || DEFAULT_LIFE_SECONDS) * 1000,
    memberId,
  } satisfies PendingAlipayRealname)
  openUrl(link).catch(() => {
    forgetPendingAlipayRealname()
    toast('无法打开支付宝，请确认已安装支付宝')
  })
}

/** Only a yes or a no settles the run. After a lost answer or "not yet" the next return asks again. */
export async function askAfterAlipayRealname(run: RealnameRun) {
  const answer = await confirmAlipayRealnameVerification(run)
  const isSettled =
    answer && (answer.code === 0 ? normalizeRealnameStatus(answer.data).authenticated : isRefusalCode(answer.code))
  if (isSettled) forgetPendingAlipayRealname()
  return answer
}
