// What members own. Nothing changes an amount but `move`, and every change leaves a row in the member's ledger.
import Big, { type BigSource } from 'big.js'
import type { Id } from '@/tamsel/request'
import bookSeeds from '../../data/books.json' with { type: 'json' }
import { type Member, memberState } from '../core/accounts'
import { refuse } from '../core/area'
import { seeded } from '../core/seed'
import { nextId, type World } from '../core/world'

/** The balance is in fen. */
const ASSETS = {
  balance: { isWhole: true, shortage: '钱包余额不足' },
  point: { isWhole: true, shortage: '积分不足' },
  beans: { isWhole: true, shortage: 'Plimbit余额不足' },
  compute: { isWhole: false, shortage: '可用算力不足' },
  electricity: { isWhole: false, shortage: '电力不足' },
  batteries: { isWhole: false, shortage: '储电池不足' },
  fragments: { isWhole: false, shortage: '碎片不足' },
}

const BUCKETS = ['available', 'frozen'] as const

export const NOT_ENOUGH = 1007007001

export type Asset = keyof typeof ASSETS
export type Amounts = Partial<Record<Asset, BigSource>>
type Bucket = (typeof BUCKETS)[number]
type Buckets = Partial<Record<Bucket, Amounts>>

/** Why something moved. */
export interface Business {
  /** "ORDER_PAYMENT" */
  bizType: string
  /** "订单支付": what the member reads. */
  name: string
  /** The order, task or transfer behind it. */
  bizId?: Id
  remark?: string
  /** Under which filter the compute ledger lists it; "ACTIVITY" when absent. */
  category?: 'ACTIVITY' | 'SUBSIDY' | 'DEDUCTION' | 'TRANSFER'
  counterpartyUserId?: Id
  /** Now when absent. What falls due by the clock says when, because the clock may have been stepped far past it. */
  time?: number
}

interface Movement extends Business {
  id: number
  asset: Asset
  bucket: Bucket
  /** A decimal, below 0 for what left the bucket. */
  amount: string
  category: NonNullable<Business['category']>
  time: number
}

export interface LedgerRow extends Movement {
  /** What the bucket held after this row. */
  after: string
}

type PastMovement = Business & { asset: Asset; amount: BigSource; bucket?: Bucket }

export const ALL_ASSETS = Object.keys(ASSETS) as Asset[]

const entriesOf = (amounts: Amounts = {}) =>
  ALL_ASSETS.map(asset => [asset, Big(amounts[asset] ?? 0)] as const).filter(([, amount]) => !amount.eq(0))

const negated = (amounts: Amounts): Amounts =>
  Object.fromEntries(entriesOf(amounts).map(([asset, amount]) => [asset, amount.neg()]))

const movementOf = (world: World, { amount, ...fields }: PastMovement): Movement => ({
  ...fields,
  id: nextId(world),
  amount: Big(amount).toFixed(),
  bucket: fields.bucket ?? 'available',
  category: fields.category ?? 'ACTIVITY',
  time: fields.time ?? world.now(),
})

const bookOf = memberState((world, { id, user, wallet }) => {
  const seed = seeded<Buckets & { past?: PastMovement[] }>(world, Reflect.get(bookSeeds, id) ?? {})
  const available: Amounts = {
    balance: wallet.balance,
    point: user.point,
    beans: user.earning.diamond,
    compute: user.energyAssets.computeAvailable,
    ...seed.available,
  }
  return { available, frozen: seed.frozen ?? {}, movements: (seed.past ?? []).map(past => movementOf(world, past)) }
})

export const amountOf = (world: World, member: Member, asset: Asset, bucket: Bucket = 'available') =>
  Big(bookOf(world, member)[bucket][asset] ?? 0)

/** The first of these amounts that the member cannot spend, for a caller with a refusal of its own. */
export const shortageOf = (world: World, member: Member, amounts: Amounts) =>
  entriesOf(amounts).find(([asset, amount]) => amountOf(world, member, asset).lt(amount))?.[0]

export function refuseShortage(world: World, member: Member, amounts: Amounts) {
  const asset = shortageOf(world, member, amounts)
  if (asset) refuse(NOT_ENOUGH, ASSETS[asset].shortage)
}

/** The member record and the wallet repeat some amounts, and are read-only for everybody else. */
function showInRecord(world: World, member: Member) {
  const of = (asset: Asset) => amountOf(world, member, asset)
  Object.assign(member.wallet, { balance: of('balance').toNumber() })
  Object.assign(member.user, { point: of('point').toNumber() })
  Object.assign(member.user.earning, { diamond: of('beans').toNumber() })
  Object.assign(member.user.energyAssets, {
    computeAvailable: of('compute').toFixed(),
    electricityAvailable: of('electricity').toFixed(),
  })
}

/** Adds signed amounts to a member's buckets, all or nothing: it refuses when something available would fall below 0. */
export function move(world: World, member: Member, changes: Buckets, business: Business) {
  const steps = BUCKETS.flatMap(bucket =>
    entriesOf(changes[bucket]).map(([asset, amount]) => ({
      change: { asset, bucket, amount },
      after: amountOf(world, member, asset, bucket).plus(amount),
    })),
  )
  refuseShortage(world, member, negated(changes.available ?? {}))
  const wrong = steps.find(({ change, after }) => after.lt(0) || (ASSETS[change.asset].isWhole && !after.mod(1).eq(0)))
  if (wrong)
    throw new Error(`${business.bizType} would leave ${wrong.after} ${wrong.change.bucket} ${wrong.change.asset}`)

  const book = bookOf(world, member)
  for (const { change, after } of steps) {
    book[change.bucket][change.asset] = after
    book.movements.push(movementOf(world, { ...business, ...change }))
  }
  showInRecord(world, member)
}

const moving =
  (changes: (amounts: Amounts) => Buckets) => (world: World, member: Member, amounts: Amounts, business: Business) =>
    move(world, member, changes(amounts), business)

/** `credit(world, member, { point: 10 }, { bizType: 'SIGN_IN', name: '每日签到' })` */
export const credit = moving(amounts => ({ available: amounts }))
export const debit = moving(amounts => ({ available: negated(amounts) }))
/** Sets amounts aside until `release` gives them back or `spendFrozen` takes them for good. */
export const freeze = moving(amounts => ({ available: negated(amounts), frozen: amounts }))
export const release = moving(amounts => ({ available: amounts, frozen: negated(amounts) }))
export const spendFrozen = moving(amounts => ({ frozen: negated(amounts) }))

/** The newest first. `after` is counted back from what the member holds now, so seeded rows add up like the others. */
export function ledgerOf(world: World, member: Member, asset: Asset, bucket: Bucket = 'available'): LedgerRow[] {
  let held = amountOf(world, member, asset, bucket)
  return bookOf(world, member)
    .movements.filter(movement => movement.asset === asset && movement.bucket === bucket)
    .sort((one, other) => other.time - one.time || other.id - one.id)
    .map(movement => {
      const after = held.toFixed()
      held = held.minus(movement.amount)
      return { ...movement, after }
    })
}
