import { defineEvent } from '@/kit/events'
import { fieldsOf } from '@/tamsel/helper/record'
import { onlyText } from '@/tamsel/helper/text'

export interface RealnameStatus {
  authenticated: boolean
  /** The member had been verified before this run. */
  alreadyAuthenticated: boolean
  maskedName: string
  maskedIdCard: string
  /** As the backend formats it. */
  authenticatedAt: string
}

/** A run has succeeded, perhaps after its page was closed. What shows the member's state is now out of date. */
export const REALNAME_VERIFIED = defineEvent<RealnameStatus>('REALNAME_VERIFIED')

export function normalizeRealnameStatus(data: unknown): RealnameStatus {
  const fields = fieldsOf(data)
  const alreadyAuthenticated = fields.alreadyAuthenticated === true
  return {
    authenticated:
      fields.isAuthenticated === true ||
      alreadyAuthenticated ||
      onlyText(fields.status).toLowerCase() === 'authenticated',
    alreadyAuthenticated,
    maskedName: onlyText(fields.maskedName),
    maskedIdCard: onlyText(fields.maskedIdCard),
    authenticatedAt: onlyText(fields.authenticatedAt),
  }
}
