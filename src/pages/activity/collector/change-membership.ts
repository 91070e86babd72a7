import { getMy } from '@/tamsel/api/energy/collector'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { SILENT } from '@/tamsel/api/options'
import { sendOnce } from '@/tamsel/composables/send-once'
import { type Answer, unwrap } from '@/tamsel/request'

/** A member has one membership at most. Every join, upgrade and exit leaves it with another of these ids. */
async function membershipIds() {
  const membership = await unwrap(getMy(SILENT))
  if (!membership) return []
  const { status, levelCode, redeemableAt, releaseTime } = membership
  return [JSON.stringify([status, levelCode, redeemableAt, releaseTime])]
}

/** Joins, upgrades or leaves, as `operation` names it. */
export const changeMembership = (operation: string, call: (idempotencyKey: string) => Promise<Answer>) =>
  sendOnce(persistentKey(operation), call, membershipIds)
