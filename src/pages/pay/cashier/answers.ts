import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import type { ResponseEnvelope } from '@/tamsel/request'

/** Some pay services name their fields `result` and `message`. */
export type PayAnswer<Data = unknown> = (ResponseEnvelope<Data> & { result?: Data; message?: string }) | false

export const payloadOf = <Data>(answer: PayAnswer<Data>) =>
  answer && answer.code === 0 ? (answer.data ?? answer.result) : undefined

/** Benefit operations fail with the backend's words and leave it to their caller to show them. */
export const toastFailure = (error: unknown, fallback: string) => toast(errorText(error, fallback))
