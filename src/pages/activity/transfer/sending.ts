import { type ComputeTransfer, getLedger, transferCompute } from '@/tamsel/api/energy/asset'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { isUnanswered, sendOnce } from '@/tamsel/composables/send-once'
import { idsOf } from '@/tamsel/helper/list'
import { type Id, unwrap } from '@/tamsel/request'

const LATEST = { pageNo: 1, pageSize: 20 }

const keyOf = ({ receiverUserId, amount }: ComputeTransfer) =>
  persistentKey(`compute-transfer:${receiverUserId}:${amount}`)

async function transfersWith(counterpartyUserId: Id) {
  const query = { assetType: 'COMPUTE', balanceBucket: 'AVAILABLE', direction: 'TRANSFER', ...LATEST } as const
  return idsOf(await unwrap(getLedger({ ...query, counterpartyUserId })))
}

export const isUnansweredTransfer = (transfer: ComputeTransfer) => isUnanswered(keyOf(transfer))

export const sendTransfer = (transfer: ComputeTransfer) =>
  sendOnce({
    title: `传输 ${transfer.amount} 算力`,
    key: keyOf(transfer),
    send: idempotencyKey => transferCompute({ ...transfer, idempotencyKey }),
    look: () => transfersWith(transfer.receiverUserId),
  })
