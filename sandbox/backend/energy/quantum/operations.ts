/*
 * Answers a member's requests about the quantum computer and lets the sandbox steer it. Reads
 * build a snapshot or a page of records; the POST operations run through `action`, which checks
 * the request number and whether the game is open before anything changes. They then compare what
 * the client expected with the computer's state, and refuse if the two differ. Each change is made
 * on the shared object from `computerOf`, so the next snapshot shows it. The code relies on
 * `refuse` never returning.
 */
import Big from 'big.js'
import type { QuantumActionKind, QuantumActionRequest, QuantumSnapshot } from '@/tamsel/api/energy/quantum'
import type { Id } from '@/tamsel/request'
import { amountOf, debit, shortageOf } from '../../assets/book'
import { type Member, memberNamed } from '../../core/accounts'
import { type Call, defineArea, refuse } from '../../core/area'
import type { World } from '../../core/world'
import {
  computerOf,
  currentTaskOf,
  game,
  type QuantumEvent,
  recordEvent,
  settleWhenDue,
  startTask,
  statesOf,
  withStatus,
} from './computer'
import { dailyQuotaOf } from './fees'
import { PERMANENT_LEVELS, TEMPORARY_LEVELS } from './levels'

const DAY_MS = 86_400_000
const RECORDS_KEPT_MS = 90 * DAY_MS
const BURN = { batteryScale: 2, burnMsPerBattery: 60_000, boostTtlMs: 6 * 3_600_000 }
/**
 * Takes "50" and "25.5", but not "1.234", "-1" or ".5". Zero fits the pattern as well, so the burn
 * operation tests for it separately.
 */
const BURN_AMOUNT = new RegExp(`^\\d+(\\.\\d{1,${BURN.batteryScale}})?$`)

const CLOSED = 1030005000
const STALE = 1030005001
const TASK_RUNNING = 1030005002
const NOTHING_TO_BOOST = 1030005003

const refuseStale = () => refuse(STALE, '量子计算机状态已变化，请确认后重试')

const nextLevelOf = (level: number) => PERMANENT_LEVELS.find(rule => rule.level === level + 1)

/**
 * The filter makes a new list of the same batch objects, so what a boost takes from them is taken
 * from the computer. Emptied and expired batches stay in `batches` and are passed over here.
 */
const usableBatchesOf = (world: World, member: Member) =>
  computerOf(world, member).batches.filter(({ remainingMs, expiresAt }) => remainingMs > 0 && expiresAt > world.now())

/**
 * An expired temporary state may still be stored on the computer, but `statesOf` leaves it out, so
 * its expiry is left out too and the source reads PERMANENT.
 */
function snapshotOf(world: World, member: Member): QuantumSnapshot {
  const computer = computerOf(world, member)
  const { permanent, temporary, effective } = statesOf(computer, world.now())
  // At the highest level there is no next one: `nextLevel` becomes null, `maxLevel` true and
  // `canUpgrade` false.
  const next = nextLevelOf(computer.level)
  const task = currentTaskOf(computer)
  const quota = dailyQuotaOf(world, member)
  return {
    enabled: game(world).enabled,
    serverTime: world.now(),
    effectiveState: effective,
    effectiveSource: effective === temporary ? 'TEMPORARY' : 'PERMANENT',
    permanentState: permanent,
    temporaryState: temporary ?? null,
    temporaryExpiresAt: temporary && computer.temporary?.expiresAt,
    permanentLevel: computer.level,
    nextLevel: next ?? null,
    maxLevel: !next,
    canUpgrade: !!next && !shortageOf(world, member, { fragments: next.upgradeFragments }),
    fragmentBalance: amountOf(world, member, 'fragments').toFixed(),
    currentTask: task ? withStatus(world, task) : null,
    autoCompute: computer.autoCompute,
    autoRevision: computer.autoRevision,
    batteryBalance: amountOf(world, member, 'batteries').toFixed(),
    ...BURN,
    boostBatches: usableBatchesOf(world, member),
    dailyLimit: quota.limit.toFixed(),
    dailyUsed: quota.used.toFixed(),
    dailyRemaining: quota.remaining.toFixed(),
    dailyCutoverSecond: 0,
    gameQuotaBalance: computer.gameQuota,
  }
}

/** The newest first, from below `beforeId`. */
const recordsPage = <Row extends { id: number; createdAt: number }>(rows: Row[], { world, query }: Call) =>
  rows
    .filter(({ id }) => !query.beforeId || id < Number(query.beforeId))
    .filter(({ createdAt }) => createdAt > world.now() - RECORDS_KEPT_MS)
    .reverse()
    .slice(0, Number(query.limit) || 20)

function eventsPage(call: Call, isWanted: (type: QuantumEvent['eventType']) => boolean) {
  // The choice by type comes before the paging, so the limit counts wanted events and a page isn't
  // left short by the others.
  const events = computerOf(call.world, call.member).events.filter(({ eventType }) => isWanted(eventType))
  return recordsPage(events, call).map(event => ({ ...event, detail: JSON.stringify(event.detail) }))
}

/** An action is carried out once for its request number; a repeat is told that it has been. */
const action =
  <Kind extends QuantumActionKind>(carryOut: (call: Call<QuantumActionRequest<Kind>>) => void) =>
  (call: Call<QuantumActionRequest<Kind>>) => {
    const { done } = computerOf(call.world, call.member)
    const requestNo = call.body.requestNo || refuse(400, '请求号不能为空')
    // This comes before the check for a closed game, so a repeat of something already done still
    // succeeds after closing.
    if (done.has(requestNo)) return true
    if (!game(call.world).enabled) refuse(CLOSED, '量子计算机暂未开放')
    carryOut(call)
    // Noted after the work, not before: an action that was refused can be sent again under the
    // same number.
    done.add(requestNo)
    return true
  }

/**
 * What is left out stays as it is. A `temporaryLevel` of 0 counts as left out, and `forMs` matters
 * only together with a temporary level.
 */
interface Steering {
  enabled?: boolean
  memberId?: Id
  level?: number
  temporaryLevel?: number
  forMs?: number
  gameQuota?: string
}

export default defineArea({
  operations: {
    'GET /energy/quantum/snapshot': ({ world, member }) => snapshotOf(world, member),

    'GET /energy/quantum/rules': () => [...PERMANENT_LEVELS, ...TEMPORARY_LEVELS],

    'GET /energy/quantum/history/tasks': call =>
      recordsPage(computerOf(call.world, call.member).tasks, call).map(task => withStatus(call.world, task)),

    'GET /energy/quantum/history/events': call =>
      eventsPage(call, type => (type === 'FEE_DISCOUNT') === (call.query.category === 'FEE')),

    'GET /energy/quantum/history/boosts': call => eventsPage(call, type => type === 'BOOST_USE'),

    'POST /energy/quantum/start': action<'start'>(({ world, member, body }) => {
      const computer = computerOf(world, member)
      const { code, batteryAmount, durationMs } = statesOf(computer, world.now()).effective
      // A task that is settling has no `completedAt` yet, so it still blocks a new start.
      if (currentTaskOf(computer)) refuse(TASK_RUNNING, '已有计算任务正在进行')
      // The level may have changed, or a temporary state run out, since the client drew its page;
      // the member must not pay for a task other than the one shown. The battery amount may come
      // as number or text, the duration must be a number.
      const isExpected =
        body.expectedStateCode === code &&
        String(body.expectedBatteryAmount) === batteryAmount &&
        body.expectedDurationMs === durationMs
      if (!isExpected) refuseStale()
      startTask(world, member)
    }),

    'POST /energy/quantum/upgrade': action<'upgrade'>(({ world, member, body }) => {
      const computer = computerOf(world, member)
      // At the highest level there is nothing to upgrade to, which is answered like an outdated
      // page.
      const next = nextLevelOf(computer.level) ?? refuseStale()
      if (body.expectedLevel !== computer.level || body.expectedRuleRevision !== next.revision) refuseStale()
      const business = { bizType: 'QUANTUM_UPGRADE', name: '量子计算机升级', remark: `升级至 Lv.${next.level}` }
      // Paid before the level rises, so that a debit that throws leaves the level alone.
      debit(world, member, { fragments: next.upgradeFragments }, business)
      computer.level = next.level
    }),

    'POST /energy/quantum/auto': action<'auto'>(({ world, member, body }) => {
      const computer = computerOf(world, member)
      // Each switch raises the revision, so of two requests made from the same snapshot the second
      // is refused. Switching on starts no task by itself: the setting is read when a task
      // settles.
      if (body.expectedRevision !== computer.autoRevision) refuseStale()
      computer.autoCompute = body.enabled
      computer.autoRevision++
    }),

    'POST /energy/quantum/burn': action<'burn'>(({ world, member, body: { amount } }) => {
      if (!BURN_AMOUNT.test(amount) || Big(amount).eq(0)) refuse(400, '电池数量不正确')
      debit(world, member, { batteries: amount }, { bizType: 'QUANTUM_BURN', name: '燃烧加速' })
      // 25.5 batteries give 1,530,000 ms, which is 25 and a half minutes.
      const remainingMs = Big(amount).times(BURN.burnMsPerBattery).toNumber()
      computerOf(world, member).batches.push({ remainingMs, expiresAt: world.now() + BURN.boostTtlMs })
      recordEvent(world, member, { eventType: 'BATTERY_BURN', detail: { batteryAmount: amount } })
    }),

    'POST /energy/quantum/boost': action<'boost'>(({ world, member, body }) => {
      const task = currentTaskOf(computerOf(world, member)) ?? refuseStale()
      if (String(task.id) !== String(body.taskId)) refuseStale()
      // Capped at the time left, so a boost can't move `dueAt` into the past.
      const wantedMs = Math.min(body.requestedMs, task.dueAt - world.now())
      // Written as a negation so that NaN, which `Math.min` gives for a missing `requestedMs`, is
      // refused too.
      if (!(wantedMs > 0)) refuse(NOTHING_TO_BOOST, '当前任务已结束，无需加速')
      let actualMs = 0
      // Takes from the oldest batch first. With 10 and 25.5 minutes at hand and 12 wanted, the
      // first is emptied and the second gives 2, leaving 23.5. Once enough is taken, later batches
      // give 0.
      for (const batch of usableBatchesOf(world, member)) {
        const takenMs = Math.min(batch.remainingMs, wantedMs - actualMs)
        batch.remainingMs -= takenMs
        actualMs += takenMs
      }
      // Getting less than was wanted is accepted; only getting nothing is refused.
      if (actualMs === 0) refuse(NOTHING_TO_BOOST, '暂无可用的加速时长')
      task.dueAt -= actualMs
      recordEvent(world, member, { eventType: 'BOOST_USE', detail: { actualMs } })
      // The timer set at the start still stands at the old time. The new one fires earlier and
      // sets `completedAt`, at which the old one does nothing.
      settleWhenDue(world, member, task)
    }),
  },

  controls: {
    /** Opens or closes the game, sets what is given of a member's computer, and tells that member's snapshot. */
    quantum(world, { enabled, memberId, level, temporaryLevel, forMs = DAY_MS, gameQuota }: Steering) {
      const member = memberNamed(world, memberId)
      const computer = computerOf(world, member)
      // The switch belongs to the world, not to the member, so it opens or closes the game for
      // everyone.
      game(world).enabled = enabled ?? game(world).enabled
      computer.level = level ?? computer.level
      computer.gameQuota = gameQuota ?? computer.gameQuota
      if (temporaryLevel) computer.temporary = { level: temporaryLevel, expiresAt: world.now() + forMs }
      return snapshotOf(world, member)
    },
  },
})
