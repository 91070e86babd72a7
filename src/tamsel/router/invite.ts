/*
 * Builds the invite page's address, and reduces a code of unknown type to a usable one or the
 * empty text.
 */
import { withQuery } from '@/tamsel/helper/query'
import { textOf } from '@/tamsel/helper/text'

export const buildInviteLink = (mobile?: string, inviteCode?: string) =>
  withQuery('/pages/public/invite', { mobile: mobile || undefined, inviteCode: inviteCode || undefined })

export function normalizeInviteCode(value: unknown) {
  const code = textOf(value)
  // A tab sorts below the space, so it fails here.
  const isClean = [...code].every(character => character >= ' ' && !'&#?'.includes(character))
  return isClean && code.length >= 2 && code.length <= 32 ? code : ''
}

export const inviteCodeOf = (record: { inviteCode?: unknown } = {}) => normalizeInviteCode(record.inviteCode)
