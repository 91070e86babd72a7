import { type ComputeTransfer, getLedger, transferCompute } from '@/tamsel/api/energy/asset'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { LOGIN_SILENT } from '@/tamsel/api/options'
import { rowsOf } from '@/tamsel/api/values'
import { isUnanswered, sendOnce } from '@/tamsel/composables/send-once'
import { unwrap } from '@/tamsel/request'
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

export const sendTransfer = (transfer: ComputeTransfer) =>
  sendOnce(
    keyOf(transfer),
    idempotencyKey => transferCompute({ ...transfer, idempotencyKey }),
    () => transfersLike(transfer),
  )
