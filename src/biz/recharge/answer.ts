// The recharge backend has an older answer form, with the payload under `result` and a page's rows under `records`.
import { fieldsOf } from '@/tamsel/helper/record'
import { type Answer, isSuccess, unwrap } from '@/tamsel/request'

/** `data`, else `result`, else the answer itself; an empty record for what is no object. */
export function unwrapResponseData(answer: unknown): unknown {
  if (typeof answer !== 'object' || answer === null) return {}
  const { data, result } = fieldsOf(answer)
  return data ?? result ?? answer
}

/** What a successful answer carries; nothing for any other. */
export function payloadOf<Data>(answer: Answer<Data>) {
  const payload = unwrapResponseData(answer)
  return isSuccess(answer) && payload !== answer ? (payload as Data) : undefined
}

/** `unwrap` for both answer forms: the payload, or it throws. */
export async function readPayload<Data>(call: Promise<Answer<Data>>) {
  await unwrap(call)
  return payloadOf(await call)
}

type Rows<Item> = Item[] | { list?: Item[]; records?: Item[]; productTree?: Item[] }

/** The rows of a list or a page, or it throws. */
export async function readRows<Item>(call: Promise<Answer<Rows<Item>>>) {
  const payload = await readPayload(call)
  const { list, records, productTree } = fieldsOf(payload)
  const rows: Item[] = [payload, list, records, productTree].find(Array.isArray) ?? []
  return rows.filter(Boolean)
}
