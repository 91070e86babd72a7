import { setTimeout as sleep } from 'node:timers/promises'
import { type World, worldState } from './world'

/** What goes wrong with the next calls of a path. */
export interface Fault {
  /** An operation's path below the API base ("/trade/order/create"), or a file's path on its host. */
  path: string
  /** How many calls it meets; 1 when absent. */
  times?: number
  /** Holds the answer back; the work is done at once. */
  delayMs?: number
  /** Answers this HTTP status instead of doing the work; 0 is no answer at all. */
  status?: number
  /** Answers this body instead of doing the work. */
  answer?: unknown
  /** Does the work, then loses the answer; a `status` or `answer` that is given too comes in its place. */
  drop?: boolean
}

export interface LoggedCall {
  host: string
  method: string
  path: string
  query: Record<string, string | undefined>
  body: unknown
  headers: Record<string, string>
}

export const network = worldState(() => ({
  faults: [] as Fault[],
  /** An offline host refuses the connection; a silent one takes the call and never answers. */
  brokenHosts: new Map<string, 'offline' | 'silent'>(),
  calls: [] as LoggedCall[],
}))

/**
 * A browser refuses to follow this redirect and reports a failed connection. Cutting the socket instead would make it
 * send the request again by itself, writes included.
 */
const noAnswer = () => new Response(null, { status: 302, headers: { location: 'data:,' } })

function takeFault(world: World, path: string) {
  const fault = network(world).faults.find(fault => fault.path === path && (fault.times ?? 1) > 0)
  if (fault) fault.times = (fault.times ?? 1) - 1
  return fault
}

async function answerUnder({ status, answer, drop }: Partial<Fault>, work: () => Promise<Response>) {
  const isReplaced = status !== undefined || answer !== undefined
  const response = drop || !isReplaced ? await work() : undefined
  if (isReplaced && status !== 0) return Response.json(answer ?? {}, { status })
  return (!drop && response) || noAnswer()
}

/** Lets a call travel over the world's network, with whatever has been set to go wrong on it. */
export async function overNetwork(world: World, call: LoggedCall, work: () => Promise<Response>) {
  const { calls, brokenHosts } = network(world)
  calls.push(call)
  if (brokenHosts.get(call.host) === 'silent') return new Promise<never>(() => {})
  if (brokenHosts.has(call.host)) return noAnswer()
  const fault = takeFault(world, call.path)
  const response = await answerUnder(fault ?? {}, work)
  if (fault?.delayMs) await sleep(fault.delayMs)
  return response
}
