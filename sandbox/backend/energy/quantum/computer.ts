// A member's quantum computer, and the life of its tasks: running until `dueAt`, settling for a moment, credited.
import type { QuantumEventDetail, QuantumTask } from '@/tamsel/api/energy/quantum'
import seeds from '../../../data/quantum.json' with { type: 'json' }
import { credit, debit, shortageOf } from '../../assets/book'
import { type Member, memberState } from '../../core/accounts'
import { seeded } from '../../core/seed'
import { nextId, type World, worldState } from '../../core/world'
import { type Level, levelAmong, PERMANENT_LEVELS, TEMPORARY_LEVELS } from './levels'

const SETTLING_MS = 3000
/** When the members of the seed data used to start their tasks, the day's last first. */
const HABITUAL_STARTS = ['21:07', '12:41', '08:16']

export interface Task extends Omit<QuantumTask, 'status'> {
  id: number
  createdAt: number
  dueAt: number
  completedAt?: number
}

export interface QuantumEvent {
  id: number
  eventType: 'BATTERY_BURN' | 'BOOST_USE' | 'FEE_DISCOUNT'
  detail: QuantumEventDetail & { decision?: { fromDailyQuota: string } }
  createdAt: number
}

interface Computer {
  level: number
  temporary?: { level: number; expiresAt: number }
  autoCompute: boolean
  autoRevision: number
  /** Fee reduction earned in games. */
  gameQuota: string
  /** These three lists have the oldest first. */
  batches: { remainingMs: number; expiresAt: number }[]
  tasks: Task[]
  events: QuantumEvent[]
  /** The request numbers of what has been carried out. */
  done: Set<string>
}

export const game = worldState(() => ({ enabled: true }))

const taskOf = (world: World, { batteryAmount, outputCompute, durationMs }: Level, createdAt: number): Task => ({
  id: nextId(world),
  batteryAmount,
  outputCompute,
  baseDurationMs: durationMs,
  createdAt,
  dueAt: createdAt + durationMs,
})

/** Three a day up to yesterday; those of more than eleven days ago ran a level lower. */
const pastTasksOf = (world: World, level: number, count: number) =>
  Array.from({ length: count }, (_, index): Task => {
    const age = count - 1 - index
    const days = 1 + Math.floor(age / HABITUAL_STARTS.length)
    const habit = seeded<number>(world, { days: -days, at: HABITUAL_STARTS[age % HABITUAL_STARTS.length] })
    const ranAt = levelAmong(PERMANENT_LEVELS, days > 11 ? level - 1 : level)
    const task = taskOf(world, ranAt, habit + ((age * 7) % 23) * 60_000)
    return { ...task, completedAt: task.dueAt + SETTLING_MS }
  })

export const computerOf = memberState((world, member): Computer => {
  type Seed = Partial<Computer> & { pastTasks?: number }
  const {
    level = 1,
    pastTasks = 0,
    events = [],
    ...seed
  } = seeded<Seed>(world, Reflect.get(seeds.computers, member.id) ?? {})
  return {
    level,
    autoCompute: false,
    autoRevision: 1,
    gameQuota: '0',
    batches: [],
    tasks: pastTasksOf(world, level, pastTasks),
    events: events.map(event => ({ ...event, id: nextId(world) })),
    done: new Set(),
    ...seed,
  }
})

/** A temporary state counts until it expires, and is in effect unless the permanent level is higher. */
export function statesOf({ level, temporary: granted }: Computer, time: number) {
  const permanent = levelAmong(PERMANENT_LEVELS, level)
  const temporary = granted && granted.expiresAt > time ? levelAmong(TEMPORARY_LEVELS, granted.level) : undefined
  return { permanent, temporary, effective: temporary && temporary.level >= level ? temporary : permanent }
}

export const currentTaskOf = ({ tasks }: Computer) => tasks.find(task => !task.completedAt)

export function withStatus(world: World, task: Task) {
  if (task.completedAt) return { ...task, status: 'COMPLETED' }
  return { ...task, status: task.dueAt > world.now() ? 'RUNNING' : 'SETTLING' }
}

export function recordEvent(world: World, member: Member, event: Pick<QuantumEvent, 'eventType' | 'detail'>) {
  computerOf(world, member).events.push({ ...event, id: nextId(world), createdAt: world.now() })
}

/** `time` lies in the past when automatic mode catches up with a clock that has been stepped. */
export function startTask(world: World, member: Member, time = world.now()) {
  const computer = computerOf(world, member)
  const task = taskOf(world, statesOf(computer, time).effective, time)
  const business = { bizType: 'QUANTUM_TASK', name: '量子计算消耗', bizId: task.id, time }
  debit(world, member, { batteries: task.batteryAmount }, business)
  computer.tasks.push(task)
  settleWhenDue(world, member, task)
}

/** Call it again when `dueAt` has moved: a task is credited only once. */
export function settleWhenDue(world: World, member: Member, task: Task) {
  world.at(task.dueAt + SETTLING_MS, () => {
    if (task.completedAt) return
    const time = task.dueAt + SETTLING_MS
    task.completedAt = time
    const business = { bizType: 'QUANTUM_OUTPUT', name: '量子计算产出', bizId: task.id, time }
    credit(world, member, { compute: task.outputCompute }, business)

    const computer = computerOf(world, member)
    const batteries = statesOf(computer, time).effective.batteryAmount
    if (computer.autoCompute && game(world).enabled && !shortageOf(world, member, { batteries }))
      startTask(world, member, time)
  })
}
