// A facility counts from its activation on, is booked within seconds, and then yields compute daily until it is spent.
import Big from 'big.js'
import seeds from '../../../data/facilities.json' with { type: 'json' }
import { type Amounts, credit } from '../../assets/book'
import { daysAgo } from '../../assets/period'
import { type Member, memberNamed } from '../../core/accounts'
import { refuse } from '../../core/area'
import { nextId, type World, worldState } from '../../core/world'

const DAY_MS = 86_400_000
const PENDING_MS = 5000
const BOOKED_MS = 15_000

export interface Rule {
  id: number
  code: string
  name: string
  /** How many a member may run at once. */
  most: number
  /** What an activation takes: either this, or so many videos. */
  input?: Amounts
  videos?: number
  daily: string
  days: number
}

export interface Facility {
  id: number
  member: Member
  rule: Rule
  activatedAt: number
  daysPaid: number
}

export const RULES: Rule[] = seeds.rules

export const ruleOf = (code: string | undefined) =>
  RULES.find(rule => rule.code === code) ?? refuse(1_020_001_001, '设施类型不存在')

const isSpent = ({ rule, daysPaid }: Facility) => daysPaid >= rule.days

function awaitYield(world: World, facility: Facility) {
  if (isSpent(facility)) return
  const { id, member, rule, activatedAt, daysPaid } = facility
  const time = activatedAt + (daysPaid + 1) * DAY_MS
  world.at(time, () => {
    facility.daysPaid++
    const business = { bizType: 'FACILITY_OUTPUT', name: `${rule.name}产出`, bizId: id, time }
    credit(world, member, { compute: rule.daily }, business)
    awaitYield(world, facility)
  })
}

function start(world: World, fields: Omit<Facility, 'id'>) {
  const facility = { id: nextId(world), ...fields }
  awaitYield(world, facility)
  return facility
}

/** A seeded facility has just yielded, so a member's seeded compute holds for a day. */
const facilities = worldState(world =>
  Object.entries(seeds.daysRun).flatMap(([memberId, byCode]) =>
    Object.entries(byCode).flatMap(([code, daysRun]) =>
      daysRun.map(daysPaid =>
        start(world, {
          member: memberNamed(world, memberId),
          rule: ruleOf(code),
          activatedAt: world.createdAt - daysPaid * DAY_MS,
          daysPaid,
        }),
      ),
    ),
  ),
)

export function build(world: World, member: Member, rule: Rule) {
  facilities(world).push(start(world, { member, rule, activatedAt: world.now(), daysPaid: 0 }))
}

export const activeOf = (world: World, member: Member, rule: Rule) =>
  facilities(world).filter(facility => facility.member === member && facility.rule === rule && !isSpent(facility))

export function stageOf(world: World, { activatedAt }: Facility) {
  const age = world.now() - activatedAt
  return age < PENDING_MS ? 'PENDING' : age < BOOKED_MS ? 'POSTING' : 'RUNNING'
}

export const outputOver = (rule: Rule, days: number) => Big(rule.daily).times(days)

const sum = (amounts: Big[]) => amounts.reduce((total, amount) => total.plus(amount), Big(0))

export function summaryOf(world: World, member: Member) {
  const own = facilities(world).filter(facility => facility.member === member)
  const paidToday = own.filter(
    ({ activatedAt, daysPaid }) => daysPaid > 0 && daysAgo(activatedAt + daysPaid * DAY_MS, world.now()) === 0,
  )
  return {
    todayOutput: sum(paidToday.map(({ rule }) => outputOver(rule, 1))).toFixed(),
    totalOutput: sum(own.map(({ rule, daysPaid }) => outputOver(rule, daysPaid))).toFixed(),
  }
}
