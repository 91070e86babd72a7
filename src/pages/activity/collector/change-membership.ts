import { getMy } from '@/tamsel/api/energy/collector'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { sendOnce } from '@/tamsel/composables/send-once'
import { type Answer, unwrap } from '@/tamsel/request'

/** Every join, upgrade and exit changes one of these. */
async function standing() {
  const membership = await unwrap(getMy())
  return [membership?.status, membership?.levelCode]
}

/** Joins, upgrades or leaves, as `operation` names it. */
export const changeMembership = (title: string, operation: string, send: (idempotencyKey: string) => Promise<Answer>) =>
  sendOnce({ title, key: persistentKey(operation), send, look: standing })
