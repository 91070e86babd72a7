import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import type { ResponseEnvelope } from '@/tamsel/request'

/** Some pay services call their words `message`. */
export type PayAnswer<Data = unknown> = (ResponseEnvelope<Data> & { message?: string }) | false

/** Benefit operations fail with the backend's words and leave it to their caller to show them. */
export const toastFailure = (error: unknown, fallback: string) => toast(errorText(error, fallback))
