import { type ComputeTransfer, getLedger, transferCompute } from '@/tamsel/api/energy/asset'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { LOGIN_SILENT } from '@/tamsel/api/options'
import { isUnanswered, sendOnce } from '@/tamsel/composables/send-once'
import { rowsOf } from '@/tamsel/helper/list'
import { unwrap } from '@/tamsel/request'
import { requestNumbers } from '@/tamsel/request/request-numbers'
import { isRowOfTransfer } from './amounts'

const LATEST = { pageNo: 1, pageSize: 100 }

const keyOf = ({ receiverUserId, amount }: ComputeTransfer) =>
  persistentKey(`compute-transfer:${receiverUserId}:${amount}`)

async function transfersLike({ receiverUserId: counterpartyUserId, amount }: ComputeTransfer) {
  const query = { assetType: 'COMPUTE', balanceBucket: 'AVAILABLE', direction: 'TRANSFER', ...LATEST } as const
  const rows = rowsOf(await unwrap(getLedger({ ...query, counterpartyUserId }, LOGIN_SILENT)))
  return rows.filter(row => isRowOfTransfer(row, amount)).map(({ id }) => id)
}

export const isUnansweredTransfer = (transfer: ComputeTransfer) => isUnanswered(keyOf(transfer))

/** The outcome when the lost transfer went through and the member wants another: what that costs is yet to be shown. */
export const UNQUOTED = { code: -1, msg: '', data: null }

export function sendTransfer(transfer: ComputeTransfer) {
  const key = keyOf(transfer)
  const formerKey = requestNumbers(key).pending()?.requestNo
  return sendOnce(
    key,
    async idempotencyKey => {
      const isAnother = formerKey !== undefined && formerKey !== idempotencyKey
      return isAnother ? UNQUOTED : transferCompute({ ...transfer, idempotencyKey })
    },
    () => transfersLike(transfer),
  )
}
