// The AI Token account. Its balance is the sum of its records; compute buys tokens, replies use them up.
import Big, { type BigSource } from 'big.js'
import type { AiTokenExchange, AiTokenRecord, AiTokenSummary } from '@/biz/api/chat'
import type { Id } from '@/tamsel/request'
import seeds from '../../data/chat.json' with { type: 'json' }
import { amountOf, debit } from '../assets/book'
import { type Member, memberNamed, memberState } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { nextId, type World } from '../core/world'
import { pastConversations, type Turn } from './history'
import { modelsOf, type StoredModel } from './models'

type Entry = Omit<AiTokenRecord, 'id' | 'newBalance'> & { createTime: number }

const CREDITED = 1
const CONSUMED = 2
/**
 * Serves both ways: for tokens bought with compute, and for turning the compute cost of a reply
 * into tokens.
 */
const TOKENS_PER_COMPUTE = 1000
const CHARACTERS_PER_TOKEN = 1.5
const TOKENS_PER_PICTURE = 800
/** Only the latest replies of the seeded conversations have left a record. */
const PAST_REPLIES_RECORDED = 22
/**
 * The summary finds exchanges by this title, so entries with another title do not count as
 * exchanged tokens.
 */
const EXCHANGE_TITLE = '算力兑换'

/**
 * An exchange of 2.5 compute credits 2500 tokens. Big keeps the decimal product exact before it
 * becomes a number.
 */
const exchangeEntry = (compute: BigSource, createTime: number): Entry => ({
  inorOut: CREDITED,
  bizTitle: EXCHANGE_TITLE,
  bizDetail: `消耗 ${Big(compute).toFixed()} 算力`,
  amount: Big(compute).times(TOKENS_PER_COMPUTE).toNumber(),
  createTime,
})

/**
 * Estimates tokens from text length. With rates [2, 6], 30 characters and one picture make 20 +
 * 800 = 820 input tokens, and a reply of 150 characters makes 100 output tokens. bizAmount is then
 * 920, and the charge is (1640 + 600) × 1000 / 1,000,000 = 2.24, rounded up to 3.
 */
function replyEntry(model: StoredModel | undefined, turn: Turn): Entry {
  const { asked, pictures = [], reasoning = '', answer } = turn
  // A model that is not found or has no rates gives an entry with amount 0.
  const [inputRate, outputRate] = model?.rates ?? [0, 0]
  const input = Math.ceil(asked.length / CHARACTERS_PER_TOKEN) + pictures.length * TOKENS_PER_PICTURE
  const output = Math.ceil((reasoning + answer).length / CHARACTERS_PER_TOKEN)
  return {
    inorOut: CONSUMED,
    bizTitle: `AI 对话 · ${model?.name}`,
    bizContent: asked,
    bizId: turn.answerId,
    bizAmount: input + output,
    amount: Math.ceil(((input * inputRate + output * outputRate) * TOKENS_PER_COMPUTE) / 1_000_000),
    createTime: turn.time,
  }
}

/** `records` stand the newest first. */
const balanceOf = (records: AiTokenRecord[]) => records[0]?.newBalance ?? 0

/**
 * Amounts are stored without a sign, so the direction comes from inorOut. The new balance builds
 * on the record in front, which is read before unshift puts the new one there: 500 less a consumed
 * 3 gives 497.
 */
function enter(world: World, records: AiTokenRecord[], entry: Entry) {
  const change = entry.inorOut === CREDITED ? entry.amount : -entry.amount
  records.unshift({ ...entry, id: nextId(world), newBalance: Big(balanceOf(records)).plus(change).toNumber() })
}

/**
 * Sorts the given array in place. Entries with equal times keep their order.
 */
const oldestFirst = (entries: Entry[]) => entries.sort((one, other) => one.createTime - other.createTime)

const accountOf = memberState((world, member) => {
  const bought = seeded<{ compute: number; time: number }[]>(world, Reflect.get(seeds.exchanges, member.id) ?? [])
  const replies = pastConversations(world, member).flatMap(({ modelId, turns }) =>
    turns.map(turn => replyEntry(findById(modelsOf(world), modelId), turn)),
  )
  // Purchases stand before replies, so at equal times the credit is entered first.
  const past = [
    ...bought.map(({ compute, time }) => exchangeEntry(compute, time)),
    ...oldestFirst(replies).slice(-PAST_REPLIES_RECORDED),
  ]
  const records: AiTokenRecord[] = []
  // Entering from the oldest on lets every balance build on the one before it and leaves the
  // newest record in front, as balanceOf expects.
  for (const entry of oldestFirst(past)) enter(world, records, entry)
  return { records, doneRequests: new Set<number>() }
})

/** Refuses when the member cannot pay for the reply. */
export function chargeReply(world: World, member: Member, model: StoredModel, turn: Turn) {
  const { records } = accountOf(world, member)
  const entry = replyEntry(model, turn)
  // A charge equal to the balance passes and leaves 0. The check comes before the entry, and
  // sending a message charges before it stores the turn, so a refused reply leaves neither a
  // record nor a turn.
  if (entry.amount > balanceOf(records)) refuse(1040004001, 'AI Token 余额不足')
  enter(world, records, entry)
}

const total = (records: AiTokenRecord[]) => records.reduce((sum, { amount }) => sum.plus(amount), Big(0)).toNumber()

export default defineArea({
  operations: {
    'GET /ai/token/summary'({ world, member }): AiTokenSummary {
      const { records } = accountOf(world, member)
      // Counts all credits, adjustments made through aiTokens included. With a capacity of 0,
      // usagePercent stays 0 instead of dividing by it.
      const tokenCapacity = total(records.filter(({ inorOut }) => inorOut === CREDITED))
      const totalUsedToken = total(records.filter(({ inorOut }) => inorOut === CONSUMED))
      return {
        tokenBalance: balanceOf(records),
        computeBalance: amountOf(world, member, 'compute').toNumber(),
        totalExchangedToken: total(records.filter(({ bizTitle }) => bizTitle === EXCHANGE_TITLE)),
        totalUsedToken,
        tokenCapacity,
        usagePercent: tokenCapacity && Math.round((totalUsedToken / tokenCapacity) * 100),
        tokensPerCompute: TOKENS_PER_COMPUTE,
        chatConsumeMultiplier: 1,
      }
    },

    'POST /ai/token/exchange'({ world, member, body: { computeAmount, requestId } }: Call<AiTokenExchange>) {
      const { records, doneRequests } = accountOf(world, member)
      if (!requestId) refuse(400, '请求编号不能为空')
      // A repeated request is answered as done without taking compute again. This comes before the
      // amount is looked at.
      if (doneRequests.has(requestId)) return true
      // Written as a negation so that NaN, which fails every comparison, is refused too. An amount
      // of 0.001 compute makes exactly 1 token and passes.
      if (!(computeAmount * TOKENS_PER_COMPUTE >= 1)) refuse(400, '至少兑换 1 AI Token')
      const business = { bizType: 'AI_TOKEN_EXCHANGE', name: '兑换 AI Token', category: 'DEDUCTION' } as const
      // Compute goes first. If the debit throws, no tokens are entered and the request id is not
      // marked as done, so it can be used again.
      debit(world, member, { compute: computeAmount }, { ...business, bizId: requestId })
      enter(world, records, exchangeEntry(computeAmount, world.now()))
      doneRequests.add(requestId)
      return true
    },

    'GET /ai/token/record/page'({ world, member, query }) {
      const { records } = accountOf(world, member)
      return pageOf(
        records.filter(({ inorOut }) => !query.inorOut || inorOut === Number(query.inorOut)),
        query,
      )
    },
  },

  controls: {
    /** Sets the balance when one is given, and tells it. */
    aiTokens(world, { memberId, balance }: { memberId?: Id; balance?: number }) {
      const { records } = accountOf(world, memberNamed(world, memberId))
      // Only undefined means that no balance is given; 0 empties the account. Setting 200 where
      // 500 is held gives -300, entered as 300 consumed.
      const change = balance === undefined ? 0 : Big(balance).minus(balanceOf(records)).toNumber()
      const inorOut = change > 0 ? CREDITED : CONSUMED
      // A balance that is already right adds no record.
      if (change)
        enter(world, records, { inorOut, remark: '后台调整', amount: Math.abs(change), createTime: world.now() })
      return balanceOf(records)
    },
  },
})
