// The recharge backend has an older answer form, with the payload under `result` and products under `productTree`.
import { type Rows, rowsOf } from '@/tamsel/helper/list'
import { type Answer, type Id, payloadOf, unwrap } from '@/tamsel/request'

/** `unwrap` for both answer forms: the payload, or it throws. */
export async function readPayload<Data>(call: Promise<Answer<Data>>) {
  await unwrap(call)
  return payloadOf(await call)
}

/** An order or a ticket. One without its id is a faulty answer: drawn, it would read as closed or as costing nothing. */
export async function readRecord<Data extends { id: Id }>(call: Promise<Answer<Data | null>>) {
  const record = await readPayload(call)
  if (record && !record.id) throw new Error()
  return record
}

/** The rows of a list or a page, or it throws. */
export async function readRows<Item>(call: Promise<Answer<Rows<Item> & { productTree?: Item[] }>>) {
  const payload = await readPayload(call)
  return rowsOf<Item>(payload?.productTree ?? payload)
}
