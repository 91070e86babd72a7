import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import type { ResponseEnvelope } from '@/tamsel/request'

/** Some pay services call their words `message`. */
export type PayAnswer<Data = unknown> = (ResponseEnvelope<Data> & { message?: string }) | false

/** A call that wants a login rejects with something other than an error. It has done nothing, and the login popup says so. */
export const wantsLogin = (error: unknown) => !(error instanceof Error)

/** Benefit operations fail with the backend's words and leave it to their caller to show them. */
export function toastFailure(error: unknown, fallback: string) {
  if (!wantsLogin(error)) toast(errorText(error, fallback))
}
