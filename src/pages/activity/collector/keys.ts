import type { CollectorMembership } from '@/tamsel/api/energy/collector'
import { clearPersistentKey } from '@/tamsel/api/energy/helpers'
import type { Id } from '@/tamsel/request'
import { holdsPledge, relateCollectorLevel, type ThemedLevel } from './levels'

export const EXIT_OPERATION = 'collector-cancel'

export const joinOperation = (way: 'open' | 'upgrade', levelId: Id) => `collector-${way}:${levelId}`

/**
 * A write whose answer was lost leaves its key behind, and the page then shows the result instead of offering a retry.
 * Under that key a later join or exit would be answered as a success, with nothing done.
 */
export function clearOutdatedKeys(membership: CollectorMembership | null | undefined, levels: ThemedLevel[]) {
  if (membership?.status !== 'ACTIVE') clearPersistentKey(EXIT_OPERATION)
  for (const level of levels) {
    if (holdsPledge(membership)) clearPersistentKey(joinOperation('open', level.id))
    if (relateCollectorLevel(membership, level) !== 'upgrade') clearPersistentKey(joinOperation('upgrade', level.id))
  }
}
