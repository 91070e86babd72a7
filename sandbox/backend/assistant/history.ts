// What members have asked before anybody has done anything.
import seeds from '../../data/chat.json' with { type: 'json' }
import type { Member } from '../core/accounts'
import { seeded } from '../core/seed'
import type { World } from '../core/world'

/** A question with its reply. */
export interface Turn {
  askedId: number
  answerId: number
  asked: string
  pictures?: string[]
  reasoning?: string
  answer: string
  time: number
  /** Until then it is stored empty. */
  isBeingWritten?: boolean
}

export interface StoredConversation {
  id: number
  title: string
  modelId: number | string
  updateTime: number
  turns: Turn[]
}

/**
 * Ids and times are left out because pastConversations derives them. `drills` asks for that many
 * generated sums and counts only where no turns are given.
 */
type SeededTurn = Omit<Turn, 'askedId' | 'answerId' | 'time'>
type SeededConversation = Omit<StoredConversation, 'turns'> & { turns?: SeededTurn[]; drills?: number }

const TURN_MS = 90_000

/**
 * For at = 4 the question is 16 × 7: tens is 10, so the answer adds 70 and 42 to get 112.
 */
function drill(at: number): SeededTurn {
  const [one, other] = [12 + at, 3 + (at % 7)]
  const tens = one - (one % 10)
  return {
    asked: `第 ${at + 1} 题：${one} × ${other} 怎么算？`,
    answer: `先算 ${tens} × ${other} = ${tens * other}，再加上 ${(one - tens) * other}，得 ${one * other}。`,
  }
}

export function pastConversations(world: World, member: Member): StoredConversation[] {
  const past = seeded<SeededConversation[]>(world, Reflect.get(seeds.conversations, member.id) ?? [])
  return past.map(({ drills = 0, turns = Array.from({ length: drills }, (_, at) => drill(at)), ...conversation }) => ({
    ...conversation,
    turns: turns.map((turn, at) => {
      // Conversation 3 has its third question at 520000 + 3000 + 4 = 523004 and the answer at
      // 523005. Ids stay distinct while conversations differ in their last two digits and have at
      // most 500 turns.
      const askedId = 520_000 + (conversation.id % 100) * 1000 + at * 2
      // Counts back from the last turn, which falls on updateTime; the first of three turns lies
      // 180 seconds earlier.
      const time = conversation.updateTime - (turns.length - 1 - at) * TURN_MS
      return { ...turn, askedId, answerId: askedId + 1, time }
    }),
  }))
}
