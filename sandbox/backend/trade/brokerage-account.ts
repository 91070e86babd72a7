// What a distributor has: commission with its records, a team, and withdrawals (the wallet's cash-outs among them).
import type { BrokerageRecord, BrokerageTeamMember } from '@/tamsel/api/trade/brokerage'
import seeds from '../../data/brokerage.json' with { type: 'json' }
import { memberState } from '../core/accounts'
import { seeded } from '../core/seed'
import { nextId, type World } from '../core/world'

export const RECORD_STATUS = { PENDING: 0, SETTLED: 1, CANCELLED: 2 }
export const BIZ_TYPE = { ORDER: 1, WITHDRAW: 2, WITHDRAW_RETURN: 3 }
export const WITHDRAW_STATUS = { IN_REVIEW: 0, APPROVED: 10, PAID: 11, REJECTED: 20, FAILED: 21 }
export const SOURCE = { COMMISSION: 1, WALLET: 2 }

type StoredRecord = Omit<BrokerageRecord, 'statusName'>

export interface BrokerageAccount {
  brokerageEnabled: boolean
  brokeragePrice: number
  /** The newest first. */
  records: StoredRecord[]
  team: (BrokerageTeamMember & { level: number })[]
}

export interface Withdrawal {
  id: number
  source: number
  type: number
  price: number
  status: number
  createTime: number
}

/** Nothing for a member who has never been a distributor. */
export const accountOf = memberState((world, { id }) =>
  seeded<BrokerageAccount | undefined>(world, Reflect.get(seeds.accounts, id)),
)

/** The newest first. */
export const withdrawalsOf = memberState((world, { id }) =>
  seeded<Withdrawal[]>(world, Reflect.get(seeds.withdrawals, id) ?? []),
)

/** Changes the commission that can be withdrawn, and leaves a record of it. */
export function moveCommission(
  world: World,
  account: BrokerageAccount,
  record: Pick<StoredRecord, 'title' | 'price' | 'bizType' | 'bizId'>,
) {
  account.brokeragePrice += record.price
  account.records.unshift({ ...record, id: nextId(world), status: RECORD_STATUS.SETTLED, createTime: world.now() })
}
