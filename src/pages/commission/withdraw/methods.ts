import { type BrokerageWithdrawDraft, WITHDRAW_TYPE } from '@/tamsel/api/trade/brokerage'
import { type Rules, required } from '@/tamsel/composables/use-form'
import { yuanToFen } from '@/tamsel/helper/money'
import type { PlatformName } from '@/tamsel/platform/name'

export type PayeeField = 'userAccount' | 'userName' | 'qrCodeUrl' | 'bankName' | 'bankAddress'

/** `type` is a `WITHDRAW_TYPE` code as text, `price` is yuan as typed. */
export type WithdrawForm = Record<'type' | 'price' | PayeeField, string>

interface WithdrawMethod {
  type: number
  title: string
  /** In the form, where it differs from the title. */
  label?: string
  icon: string
  fields: PayeeField[]
}

// biome-ignore format: a table
export const WITHDRAW_METHODS: WithdrawMethod[] = [
  { type: WITHDRAW_TYPE.WALLET, title: '钱包余额', icon: 'wallet', fields: [] },
  { type: WITHDRAW_TYPE.BANK, title: '银行卡转账', icon: 'bank', fields: ['userAccount', 'userName', 'bankName', 'bankAddress'] },
  { type: WITHDRAW_TYPE.WECHAT_QR, title: '微信收款码', label: '微信账户', icon: 'wechat', fields: ['qrCodeUrl'] },
  { type: WITHDRAW_TYPE.ALIPAY_QR, title: '支付宝收款码', label: '支付宝账户', icon: 'alipay', fields: ['qrCodeUrl'] },
  { type: WITHDRAW_TYPE.WECHAT_BALANCE, title: '微信零钱', icon: 'wechat_api', fields: ['userName'] },
  { type: WITHDRAW_TYPE.ALIPAY_BALANCE, title: '支付宝余额', icon: 'alipay_api', fields: ['userAccount', 'userName'] },
]

const TRANSFER_CHANNELS: Partial<Record<PlatformName, string>> = { WechatOfficialAccount: 'wx_pub', App: 'wx_app' }

export const transferChannelOf = (platform: PlatformName) => TRANSFER_CHANNELS[platform] ?? 'wx_lite'

export const emptyForm = (): WithdrawForm => ({
  type: '',
  price: '',
  userAccount: '',
  userName: '',
  qrCodeUrl: '',
  bankName: '',
  bankAddress: '',
})

export const methodOf = (form: WithdrawForm) => WITHDRAW_METHODS.find(({ type }) => String(type) === form.type)

/** The backend checks the payee. */
export const withdrawRules = (withdrawable: () => number | undefined): Rules<WithdrawForm> => ({
  price: [
    typed => {
      const price = yuanToFen(typed)
      return (!price || price > (withdrawable() ?? 0)) && '请输入正确的提现金额'
    },
  ],
  type: [required('请选择提现方式')],
})

/** For a form that has passed its rules. */
export function withdrawDraft(form: WithdrawForm): BrokerageWithdrawDraft {
  const payee = methodOf(form)?.fields.filter(field => form[field]) ?? []
  return {
    type: form.type,
    price: Number(yuanToFen(form.price)),
    ...Object.fromEntries(payee.map(field => [field, form[field]])),
  }
}
