// A write that carries a request number is done once, however often it is sent. So it is sent until it has an answer.
import { sleep } from '@/tamsel/helper/async'
import { sameId } from '@/tamsel/helper/id'
import { getActiveApiBase } from '@/tamsel/platform/runtime-config'
import { isRefusalCode } from './answer'
import { failureText, sessionText } from './failure-text'
import { sessionKeeper } from './keeper'
import { failOver } from './line'
import { type Outcome, transmit } from './transport'
import type { RequestConfig, RequestCustom } from './types'

/** The first waits longest: a backend that is slow, not dead, may refuse the repeat of what it is still working on. */
const TRIES = [
  { timeout: 20_000, pause: 300 },
  { timeout: 10_000, pause: 1200 },
  { timeout: 10_000, pause: 0 },
]

/** Sending again would help neither an ended session nor a backend that is overrun. */
const ENDINGS = [401, 429]

/** A "no" may come as an HTTP status too. */
function withRefusal(outcome: Outcome): Outcome {
  if ('envelope' in outcome) return outcome
  const { status, body } = outcome.failure
  if (status < 400 || status > 499 || [408, ...ENDINGS].includes(status)) return outcome
  const code = Number(body.code) || status
  return { envelope: { data: null, ...body, code, msg: failureText(outcome.failure, true) }, token: '' }
}

function isAnswered(outcome: Outcome) {
  if ('failure' in outcome) return ENDINGS.includes(outcome.failure.status)
  const { code } = outcome.envelope
  return isRefusalCode(code) || ENDINGS.includes(code)
}

/** Of a repeat, a refusal may mean the number alone. Like a crash, it leaves open what became of the write. */
function ofRepeat(outcome: Outcome): Outcome {
  if ('failure' in outcome || [0, ...ENDINGS].includes(outcome.envelope.code)) return outcome
  return { ...outcome, envelope: { ...outcome.envelope, code: 500 } }
}

/** When the member changes between two tries, here or in another tab, it rejects like any call whose session has ended. */
export async function insist(config: RequestConfig, custom: RequestCustom, tries = TRIES): Promise<Outcome> {
  const session = sessionKeeper()
  const sender = session.memberId()
  const base = getActiveApiBase()
  const [{ timeout, pause } = {}, ...others] = tries
  const answer = withRefusal(await transmit(config, base, custom, timeout))
  const outcome = tries === TRIES ? answer : ofRepeat(answer)

  if (isAnswered(outcome) || others.length === 0) return outcome
  const elsewhere = 'failure' in outcome && failOver(config, base, outcome.failure)
  await sleep(pause ?? 0)
  session.followOtherTabs()
  const isSender = session.isLogin() && (sender === undefined || sameId(sender, session.memberId()))
  if (!isSender) return Promise.reject({ code: 401, msg: sessionText(session.isLogin()) })
  return insist(elsewhere || config, custom, others)
}
