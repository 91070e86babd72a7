import { memberState } from '../../core/accounts'
import { type Call, refuse } from '../../core/area'

const usedKeys = memberState(() => new Set<string>())

/** A key that has succeeded succeeds again without the work; one that was refused may be tried anew. */
export const oncePerKey =
  <Body>(work: (call: Call<Body>) => void) =>
  (call: Call<Body & { idempotencyKey?: string }>) => {
    const key = call.body.idempotencyKey || refuse(400, '幂等键不能为空')
    const used = usedKeys(call.world, call.member)
    if (!used.has(key)) work(call)
    used.add(key)
    return true
  }
