// A collector is ACTIVE while a pledge is frozen, UNSTAKING for a day after leaving, and then EXITED.
import Big from 'big.js'
import type {
  CollectorJoin,
  CollectorLevel,
  CollectorMembership,
  CollectorPlazaEntry,
} from '@/tamsel/api/energy/collector'
import type { Id } from '@/tamsel/request'
import seeds from '../../../data/collectors.json' with { type: 'json' }
import { amountOf, freeze, ledgerOf, release } from '../../assets/book'
import { daysAgo } from '../../assets/period'
import { type Member, memberNamed } from '../../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../../core/area'
import { seeded } from '../../core/seed'
import { type World, worldState } from '../../core/world'
import { contactOf } from '../../member/contact'
import { oncePerKey } from './once'

const DAY_MS = 86_400_000

type Level = (typeof seeds.levels)[number]

/**
 * The record is changed in place when its member upgrades, leaves or joins again, so that the
 * quota uses and past totals carry over from one membership to the next.
 */
interface Collector {
  member: Member
  level: Level
  status: 'ACTIVE' | 'UNSTAKING' | 'EXITED'
  /**
   * It keeps its value through UNSTAKING and drops to zero on release. Opening anew depends on
   * that, because it tests this amount and not the status.
   */
  pledged: Big
  /** An upgrade counts as joining anew. */
  joinedAt: number
  /**
   * Set on leaving, kept after the exit as the release time, and cleared on entering a level
   * again.
   */
  releaseAt?: number
  /** Totals from before the ledger begins. */
  past: { collected: string; released: string; subsidy: string }
  /** What has been sent free of the fee. It outlasts upgrading and leaving. */
  quotaUses: { amount: Big; time: number }[]
}

const levelOf = (id: Id) => findById(seeds.levels, id) ?? refuse(1_020_003_001, '收藏家等级不存在')

const collectors = worldState(world =>
  seeded<(Collector['past'] & { memberId: number; levelId: number; joinedAt: number })[]>(world, seeds.collectors).map(
    ({ memberId, levelId, joinedAt, ...past }): Collector => {
      const member = memberNamed(world, memberId)
      const level = levelOf(levelId)
      const frozen = amountOf(world, member, 'compute', 'frozen')
      // The pledge is capped by what the book really holds frozen. With 1000 required and 800
      // frozen it is 800, which leaves the pledge short and bars an upgrade.
      const pledged = frozen.lt(level.requiredPledgeAmount) ? frozen : Big(level.requiredPledgeAmount)
      return { member, level, status: 'ACTIVE', pledged, joinedAt, past, quotaUses: [] }
    },
  ),
)

/**
 * One list serves the whole world, not one member. Entries are not removed when a collector
 * leaves, so leaving does not give a place back on the same day.
 */
const takenPlaces = worldState(() => [] as { level: Level; time: number }[])

const collectorOf = (world: World, member: Member) => collectors(world).find(collector => collector.member === member)

export function activeCollectorOf(world: World, member: Member) {
  const collector = collectorOf(world, member)
  return collector?.status === 'ACTIVE' ? collector : undefined
}

const ofToday = <Row extends { time: number }>(world: World, rows: Row[]) =>
  rows.filter(({ time }) => daysAgo(time, world.now()) === 0)

/**
 * Signs are dropped: '-30' and '20' add up to 50. Callers who need income apart from expense must
 * filter the rows first. The start value lets totals from before the ledger join the sum.
 */
export const sumOf = (rows: { amount: Big | string }[], start: string | number = 0) =>
  rows.reduce((sum, { amount }) => sum.plus(Big(amount).abs()), Big(start))

export function quotaOf(world: World, { level, quotaUses }: Collector) {
  const used = sumOf(ofToday(world, quotaUses))
  // The uses of today can exceed the quota when a member leaves and rejoins at a lower level. With
  // 500 used and a quota of 300, the remainder is 0 and not -200.
  return { used, remaining: used.lt(level.dailyTransferQuota) ? Big(level.dailyTransferQuota).minus(used) : Big(0) }
}

function placesLeft(world: World, level: Level) {
  // Null stands for a level without a limit and must stay distinct from 0, which means full.
  if (level.dailyPlaces === undefined) return null
  // Levels are compared by reference, so a stored place must hold the very object from the seeds
  // and not a copy.
  return level.dailyPlaces - ofToday(world, takenPlaces(world)).filter(place => place.level === level).length
}

const lockEndOf = ({ joinedAt, level }: Collector) => joinedAt + level.redeemLockDays * DAY_MS

const isPledgeWhole = ({ pledged, level }: Collector) => pledged.eq(level.requiredPledgeAmount)

function membershipOf(world: World, collector: Collector): CollectorMembership {
  const { member, level, status, pledged, releaseAt, past } = collector
  const { levelCode, levelName, subsidyRate, receiverIncomeRate, dailyTransferQuota } = level
  const { used, remaining } = quotaOf(world, collector)
  const subsidies = ledgerOf(world, member, 'compute').filter(row => row.bizType === 'COLLECTOR_SUBSIDY')
  // Zero once the lock has ended, which is also what makes an active membership redeemable. With
  // 90,000 ms to go, the answer gives 90 seconds.
  const lockedMs = Math.max(0, lockEndOf(collector) - world.now())
  return {
    status,
    levelCode,
    levelName,
    subsidyRate,
    receiverIncomeRate,
    dailyTransferQuota,
    pledgedAmount: pledged.toFixed(),
    upgradeAllowed: isPledgeWhole(collector),
    dailyUsedQuota: used.toFixed(),
    dailyRemainingQuota: remaining.toFixed(),
    totalSubsidyIncome: sumOf(subsidies, past.subsidy).toFixed(),
    redeemable: status === 'ACTIVE' && lockedMs === 0,
    redeemableAt: lockEndOf(collector),
    remainingRedeemSeconds: lockedMs / 1000,
    scheduledReleaseTime: releaseAt,
    releaseTime: status === 'EXITED' ? releaseAt : undefined,
  }
}

function plazaEntryOf(world: World, { member, level, pledged, past }: Collector): CollectorPlazaEntry {
  const transfers = ledgerOf(world, member, 'compute').filter(row => row.category === 'TRANSFER')
  // A leading minus marks what was sent. The sums then drop the sign, so both totals come out
  // positive.
  const moved = (isSent: boolean) => transfers.filter(({ amount }) => amount.startsWith('-') === isSent)
  return {
    ...contactOf(world, member),
    userId: member.id,
    nickname: member.user.nickname,
    avatar: member.user.avatar,
    levelCode: level.levelCode,
    levelName: level.levelName,
    totalComputeAmount: amountOf(world, member, 'compute').plus(pledged).toFixed(),
    collectedComputeAmount: sumOf(moved(false), past.collected).toFixed(),
    releasedComputeAmount: sumOf(moved(true), past.released).toFixed(),
  }
}

/** Freezes what the level takes beyond what is frozen already, and starts its lock. */
function enter(world: World, member: Member, level: Level, name: string) {
  // A full level is refused before anything is frozen or recorded. A level without a limit yields
  // null and passes this strict comparison.
  if (placesLeft(world, level) === 0) refuse(1_020_003_002, '该等级今日名额已满')
  const former = collectorOf(world, member)
  const pledged = Big(level.requiredPledgeAmount)
  // Only the difference is frozen. Going from a pledge of 1000 to a level of 3000 freezes 2000
  // more, while a newcomer, or a former collector whose pledge is back at zero, freezes all 3000.
  freeze(world, member, { compute: pledged.minus(former?.pledged ?? 0) }, { bizType: 'COLLECTOR_PLEDGE', name })
  takenPlaces(world).push({ level, time: world.now() })

  // releaseAt is named although undefined, because Object.assign would otherwise leave the date of
  // an earlier exit on the record.
  const entered = { level, status: 'ACTIVE', pledged, joinedAt: world.now(), releaseAt: undefined } as const
  // Changing the former record keeps one per member, which collectorOf relies on, and keeps the
  // quota already used today from starting over.
  if (former) Object.assign(former, entered)
  else
    collectors(world).push({ ...entered, member, past: { collected: '0', released: '0', subsidy: '0' }, quotaUses: [] })
}

const activeOrRefuse = (world: World, member: Member) =>
  activeCollectorOf(world, member) ?? refuse(1_020_003_004, '当前不是收藏家')

export default defineArea({
  operations: {
    'GET /energy/collector/level/list': ({ world, member: _signedIn }) =>
      seeds.levels.map((level): CollectorLevel => ({ ...level, dailyRemainingSlots: placesLeft(world, level) })),

    'GET /energy/collector/my'({ world, member }) {
      const collector = collectorOf(world, member)
      return collector ? membershipOf(world, collector) : null
    },

    'GET /energy/collector/plaza/page'({ world, member: _signedIn, query }) {
      // Filtering makes a new array, so the sort leaves the stored order alone. Higher level ids
      // come first, and within a level whoever joined earlier.
      const entries = collectors(world)
        .filter(({ status }) => status === 'ACTIVE')
        .sort((one, other) => other.level.id - one.level.id || one.joinedAt - other.joinedAt)
        .map(collector => plazaEntryOf(world, collector))
      return pageOf(entries, query)
    },

    'POST /energy/collector/open': oncePerKey(({ world, member, body }: Call<CollectorJoin>) => {
      // The amount is tested and not the status: a positive pledge still being released blocks a
      // new start, while an exited record with zero lets the member in again.
      if (collectorOf(world, member)?.pledged.gt(0)) refuse(1_020_003_003, '已是收藏家或算力解冻中，不可重复参与')
      enter(world, member, levelOf(body.targetLevelVersionId), '收藏家冻结')
    }),

    'PUT /energy/collector/upgrade': oncePerKey(({ world, member, body }: Call<CollectorJoin>) => {
      const collector = activeOrRefuse(world, member)
      const level = levelOf(body.targetLevelVersionId)
      // An incomplete pledge is refused here because enter would quietly make up the shortage:
      // with 800 of 1000 pledged, moving to 3000 would freeze 2200 and not 2000.
      if (!isPledgeWhole(collector)) refuse(1_020_003_005, '冻结量差异待处理，暂不可晋级')
      if (level.id <= collector.level.id) refuse(1_020_003_006, '只能晋级到更高等级')
      enter(world, member, level, '收藏家晋级补差')
    }),

    'PUT /energy/collector/cancel': oncePerKey(({ world, member }) => {
      const collector = activeOrRefuse(world, member)
      // Leaving is allowed from the exact moment the lock ends, which agrees with the redeemable
      // flag in the membership.
      if (lockEndOf(collector) > world.now()) refuse(1_020_003_007, '最低冻结期内暂不可退出')
      const time = world.now() + DAY_MS
      // The status changes at once, so the free quota and the subsidies that depend on an active
      // collector stop now, a day before the pledge returns.
      Object.assign(collector, { status: 'UNSTAKING', releaseAt: time })
      world.at(time, () => {
        release(
          world,
          member,
          { compute: collector.pledged },
          { bizType: 'COLLECTOR_RELEASE', name: '收藏家解冻返还', time },
        )
        // The pledge is cleared only after the release has read it. The zero is also what allows
        // the member to open again.
        Object.assign(collector, { status: 'EXITED', pledged: Big(0) })
      })
    }),
  },

  controls: {
    /** Others take a level's places of today until so many are left. */
    collectorPlaces(world, { levelId, left }: { levelId: Id; left: number }) {
      const level = levelOf(levelId)
      // An unlimited level counts as 0 here, so the loop does not run for it. A negative target is
      // raised to 0, because enter looks for exactly 0 and would miss a count below it.
      while ((placesLeft(world, level) ?? 0) > Math.max(0, left)) takenPlaces(world).push({ level, time: world.now() })
    },
  },
})
