import type { DirectBridge } from '@/tamsel/platform/native-host/direct-bridge'
import { provideHostObject } from './host'
import { recall } from './memory'
import { answerNow } from './script'

const bridge: DirectBridge = {}

provideHostObject('MrwDirectBridge', bridge, ['App'], 'android')

/**
 * Adds methods to the Android bridge. Each is logged and scripted under its own name, with its arguments as a list,
 * and answers in JSON; a scripted text goes out as it is. An older host is one with the method's name in "missing".
 */
export function provideBridgeMethods(methods: DirectBridge) {
  for (const [name, method] of Object.entries(methods)) {
    if (recall<string[]>('missing', []).includes(name)) continue
    Reflect.set(bridge, name, (...input: never[]) => {
      const answer = answerNow(name, input, () => method(...input))
      return typeof answer === 'string' ? answer : (JSON.stringify(answer) ?? '')
    })
  }
}

const jobs = new Map<string, { ready: boolean; result?: string }>()

/** Work that one method starts and another polls. Gives the starting method's answer. */
export function startJob(requestId: string, work: unknown) {
  jobs.set(requestId, { ready: false })
  void Promise.resolve(work).then(result => jobs.set(requestId, { ready: true, result: JSON.stringify(result) }))
  return { ok: true }
}

export const pollJob = (requestId: string) => ({ found: jobs.has(requestId), ready: false, ...jobs.get(requestId) })
