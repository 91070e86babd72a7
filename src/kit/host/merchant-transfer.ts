// WeChat's screen on which a user accepts a merchant's transfer: through the host, WeChat's browser or its mini program.
import { KitError } from '../error'
import { hostObject } from '.'
import { answerOfSdk } from './abandoned'
import { container, type MerchantTransfer } from './mini-program'
import { paymentSdk, type WechatBridge } from './payment'

const CALL = 'requestMerchantTransfer'
const ACCEPTED = 'ok'

/** Answers "ok", or WeChat's word for why not. */
type Channel = (transfer: MerchantTransfer, end: (ending: string) => void) => void

/** "requestMerchantTransfer:fail cancel" → "cancel" */
const endingOf = (message = '') => message.replace(/^\w+:(fail ?)?/, '')

function channel(): Channel | undefined {
  const [sdk, miniProgram, bridge] = [paymentSdk(), container(), hostObject<WechatBridge>('WeixinJSBridge')]
  if (sdk?.[CALL]) return (transfer, end) => sdk[CALL]?.(transfer, answer => end(answer.ok ? ACCEPTED : answer.reason))
  if (miniProgram?.[CALL])
    return (transfer, end) => miniProgram[CALL]?.(transfer, ({ errMsg }) => end(endingOf(errMsg)))
  return bridge && ((transfer, end) => bridge.invoke(CALL, transfer, ({ err_msg }) => end(endingOf(err_msg))))
}

export const canConfirmTransfer = () => channel() !== undefined

/** Resolving is WeChat's word only. It rejects with "cancel" for a user who gave up. */
export async function confirmTransfer(transfer: MerchantTransfer) {
  const ask = channel()
  const ending = ask ? await answerOfSdk(new Promise<string>(end => ask(transfer, end))) : 'no channel'
  if (ending !== ACCEPTED) throw new KitError(CALL, ending)
}
