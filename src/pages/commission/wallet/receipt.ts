// A withdrawal to WeChat change is paid only once the member has accepted it in WeChat.
import { withdrawStatusText } from '@/biz/member/status-texts'
import { syncTransfer } from '@/tamsel/api/pay/transfer'
import {
  type BrokerageWithdraw,
  getBrokerageWithdraw,
  WITHDRAW_STATUS,
  WITHDRAW_TYPE,
} from '@/tamsel/api/trade/brokerage'
import { toast } from '@/tamsel/helper/toast'
import { useProvider } from '@/tamsel/platform/provider'
import { dataOf, type Id } from '@/tamsel/request'

const { APPROVED, PAID } = WITHDRAW_STATUS

export const awaitsReceipt = ({ status, type, payTransferId }: BrokerageWithdraw) =>
  status === APPROVED && type === WITHDRAW_TYPE.WECHAT_BALANCE && Number(payTransferId) > 0

function markPaid(row: BrokerageWithdraw, words: string) {
  Object.assign(row, { status: PAID, statusName: withdrawStatusText(PAID) })
  toast(words)
}

const reportToBackend = (payTransferId: Id) =>
  syncTransfer(payTransferId).then(
    answer => console.info('syncTransferResult 结果', answer),
    error => console.error('syncTransferResult 异常', error),
  )

export async function confirmReceipt(row: BrokerageWithdraw) {
  const provider = useProvider()
  const requestMerchantTransfer = 'requestMerchantTransfer' in provider && provider.requestMerchantTransfer
  if (!requestMerchantTransfer) return toast('仅微信平台支持该功能')

  const before = await dataOf(getBrokerageWithdraw(row.id))
  if (!before) return
  if (before.status === PAID) return markPaid(row, '该提现单已确认收款')
  const { transferChannelMchId: mchId, transferChannelPackageInfo: packageInfo, payTransferId } = before
  if (!mchId || !packageInfo) return toast('提现信息异常，请稍后再试')

  const { result, errMsg } = await requestMerchantTransfer(mchId, packageInfo)
  if (result !== 'success') return toast(errMsg)

  if (payTransferId) await reportToBackend(payTransferId)
  const after = await dataOf(getBrokerageWithdraw(row.id))
  if (after && after.status !== PAID) toast('确认收款成功，但数据存在延迟，请以实际【微信支付】到账为准')
  else markPaid(row, '确认收款成功')
}
