import { recall, remember } from './memory'

/** How the phone meets a call instead of behaving as usual. Tests store it under "script:<call>". */
export interface Reaction {
  /** Answers this: a refusal, a cancellation, a code, something malformed. */
  answer?: unknown
  delayMs?: number
  twice?: boolean
  /** Never answers. */
  silent?: boolean
  throws?: string
  /** How many calls it meets; all when absent. */
  times?: number
}

export interface PhoneCall {
  name: string
  input: unknown
}

/** Every call that the app has made since it started. */
export const calls: PhoneCall[] = []

function takeReaction(name: string, input: unknown): Reaction {
  calls.push({ name, input })
  const reaction = recall<Reaction | null>(`script:${name}`, null) ?? {}
  if (reaction.times) remember(`script:${name}`, reaction.times > 1 ? { ...reaction, times: reaction.times - 1 } : null)
  if (reaction.throws) throw new Error(reaction.throws)
  return reaction
}

/** A synchronous call of the host: logged, and answered as scripted or else as usual. */
export function answerNow<Answer>(name: string, input: unknown, usual: () => Answer) {
  const reaction = takeReaction(name, input)
  return (reaction.silent ? undefined : 'answer' in reaction ? reaction.answer : usual()) as Answer
}

/** A call that the host answers through a callback: logged, and answered as scripted or else as usual. */
export function answerLater<Answer>(
  name: string,
  input: unknown,
  reply: (answer: Answer) => void,
  usual: () => Answer | Promise<Answer>,
) {
  const reaction = takeReaction(name, input)
  if (reaction.silent) return
  const deliver = (answer: Answer) => {
    reply(answer)
    if (reaction.twice) reply(answer)
  }
  void Promise.resolve('answer' in reaction ? (reaction.answer as Answer) : usual()).then(answer =>
    reaction.delayMs ? setTimeout(deliver, reaction.delayMs, answer) : deliver(answer),
  )
}
