import { watch } from 'vue'
import { withdrawalOutcome } from '@/biz/member/withdrawal'
import { onReady, usePage } from '@/kit/pages'
import {
  createWithdraw,
  getWithdrawInfo,
  getWithdrawList,
  getWithdrawPackages,
  WALLET_WITHDRAW,
  type WithdrawPackage,
} from '@/tamsel/api/member/user'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { useForm } from '@/tamsel/composables/use-form'
import { useLoad } from '@/tamsel/composables/use-load'
import { errorText } from '@/tamsel/helper/error'
import { textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { unwrap } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { type CashOutForm, cashOutRequest, cashOutRules } from './cash-out'

const FILED = '提现申请已提交'
const NOT_SENT = '提现申请失败，请稍后重试'

/** The page's query that opens it on its records. */
const RECORDS_VIEW = 'records'

/** A read that goes wrong leaves its part of the page as it was. */
const OWN_RECORD = { member: true, refusal: 'failed' } as const

const emptyForm = (): CashOutForm => ({ amount: '', name: '', accountNo: '', packageId: null })

const readPackages = async () => (await unwrap(getWithdrawPackages()))?.filter(quick => textOf(quick.amount))

async function readRecords() {
  const page = await unwrap(getWithdrawList({ pageNo: 1, pageSize: 10, source: WALLET_WITHDRAW.source }))
  return page?.list?.length ? page.list : undefined
}

export function useCashOut(showRecords?: () => void) {
  const page = usePage()
  const info = useLoad(() => unwrap(getWithdrawInfo()), OWN_RECORD)
  const packages = useLoad(readPackages, OWN_RECORD)
  const records = useLoad(readRecords, OWN_RECORD)

  const { form, errors, validate, reset } = useForm(
    emptyForm,
    cashOutRules(() => info.data?.balance),
  )

  const loadWithdrawPage = () => Promise.all([info.reload(), packages.reload(), records.reload()])

  // When it first comes: what the member clears afterwards stays clear, however often the record is read again.
  watch(
    () => !!info.data,
    () => {
      form.name ||= info.data?.name ?? ''
      form.accountNo ||= info.data?.alipayAccount ?? ''
    },
  )

  function selectWithdrawPackage({ id, amount }: WithdrawPackage) {
    Object.assign(form, { amount: textOf(amount), packageId: id })
  }

  /** The old records go first: if they outlived a failed read, they would say that nothing was filed. */
  async function showLatestRecords() {
    await Promise.all([info.reload(), records.reload({ clear: true })])
    showRecords?.()
  }

  function findOut() {
    Object.assign(form, { amount: '', packageId: null })
    return page.isTop ? showLatestRecords() : go(page.path, { view: RECORDS_VIEW })
  }

  const { run: submitWithdraw, busy: submitting } = useAction(async () => {
    if (!validate()) return
    const outcome = await withdrawalOutcome(createWithdraw(cashOutRequest(form)), error =>
      toast(errorText(error, NOT_SENT)),
    )
    if (outcome === 'refused') return
    if (outcome === 'unknown') return findOut()
    toast(FILED)
    // A failed read has put its error over that word, and the member would file the cash-out again.
    if ((await loadWithdrawPage()).includes(false)) toast(FILED)
  })

  if (page.query.view === RECORDS_VIEW) onReady(showLatestRecords)
  // Or the next member's money would go to this one's account.
  onSignOut(reset)

  return { form, errors, info, packages, records, selectWithdrawPackage, submitWithdraw, submitting }
}
