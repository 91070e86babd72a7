import { readRows } from '@/biz/recharge/answer'
import { rechargeHistory } from '@/tamsel/api/recharge'
import type { ApiClientOptions } from '@/tamsel/request'

/** The first twenty numbers that the member has topped up. */
export async function readPhoneHistory(options?: ApiClientOptions) {
  const records = await readRows(rechargeHistory({}, options))
  return records.map(record => ({ ...record, phone: record.rechargeAccount || record.phone || '' }))
}
