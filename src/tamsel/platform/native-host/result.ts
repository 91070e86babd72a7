import { isRecord } from '@/tamsel/helper/record'

export interface HostResult {
  ok?: boolean
  code?: string
  message?: string
  [field: string]: unknown
}

/** Hosts answer with a record, its JSON text or a bare boolean. Anything else is no answer; broken JSON throws. */
export function parseHostResult(answer: unknown): HostResult | null {
  const result: unknown = typeof answer === 'string' && answer ? JSON.parse(answer) : answer
  if (typeof result === 'boolean') return { ok: result }
  return isRecord(result) ? result : null
}

export function normalizeHostResult(answer: unknown) {
  try {
    return parseHostResult(answer)
  } catch {
    return null
  }
}
