import { withdrawalOutcome } from '@/biz/member/withdrawal'
import { unlessAbandoned } from '@/kit/host/abandoned'
import { showModal } from '@/kit/messages'
import { createBrokerageWithdraw, getBrokerageUser, WITHDRAW_TYPE } from '@/tamsel/api/trade/brokerage'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { useForm } from '@/tamsel/composables/use-form'
import { useLoad } from '@/tamsel/composables/use-load'
import { toast } from '@/tamsel/helper/toast'
import { platformName } from '@/tamsel/platform/name'
import { useProvider } from '@/tamsel/platform/provider'
import { unwrap } from '@/tamsel/request'
import { goToWithdrawals } from '../paths'
import { emptyForm, transferChannelOf, type WithdrawForm, withdrawDraft, withdrawRules } from './methods'

const FILED = { title: '操作成功', content: '您的提现申请已成功提交', cancelText: '继续提现', confirmText: '查看记录' }

/** Where WeChat change goes. A member who has linked no WeChat account is led to do so, and there is none yet. */
async function wechatPayee() {
  const wechat = useProvider('wechat')
  const platform = platformName()
  const openid = await wechat.getOpenid()
  if (openid) return { userAccount: openid, transferChannelCode: transferChannelOf(platform) }
  if (platform === 'H5' || platform === 'alipayMiniProgram') toast('当前平台暂不支持微信绑定')
  else await unlessAbandoned(wechat.bindNew(), false)
  return undefined
}

/** A member without a distribution record has none. */
const readCommission = async () => ({ brokeragePrice: 0, frozenPrice: 0, ...(await unwrap(getBrokerageUser())) })

export function useWithdrawal() {
  const brokerageInfo = useLoad(readCommission, { member: true, refusal: 'failed' })
  const { form, errors, validate, reset } = useForm(
    emptyForm,
    withdrawRules(() => brokerageInfo.data?.brokeragePrice),
  )

  /** Another method asks for other things. */
  function chooseMethod(chosen: Partial<WithdrawForm>) {
    reset()
    Object.assign(form, chosen)
  }

  // The guard covers the question for the openid too: nothing else keeps a second tap out meanwhile.
  const { run: submit, busy: submitting } = useAction(async () => {
    if (!validate()) return
    const draft = withdrawDraft(form)
    const payee = Number(draft.type) === WITHDRAW_TYPE.WECHAT_BALANCE ? await wechatPayee() : {}
    if (!payee) return
    const outcome = await withdrawalOutcome(createBrokerageWithdraw({ ...draft, ...payee }))
    if (outcome === 'refused') return

    const showsRecords = outcome === 'unknown' || (await showModal(FILED)).confirm
    // Also for a member who comes back from the records: the form that was sent must not wait to be sent again.
    reset()
    void brokerageInfo.reload()
    if (showsRecords) goToWithdrawals()
  })

  onSignOut(reset)

  return { form, errors, chooseMethod, brokerageInfo, submit, submitting }
}
