/** One state of the backend. Every test has its own, named by the `x-world` header; a developer shares "default". */
export class World {
  readonly createdAt = Date.now()
  private shiftMs = 0
  private readonly agenda = new Set<{ time: number; task: () => void }>()

  /** The backend's clock. Use it instead of `Date.now()`, so that tests can step it. */
  now() {
    return Date.now() + this.shiftMs
  }

  stepTime(ms: number) {
    this.shiftMs += ms
  }

  /** Runs a task once the backend's clock has reached `time`, before anybody can see the world after that time. */
  at(time: number, task: () => void) {
    this.agenda.add({ time, task })
    this.catchUp()
  }

  catchUp() {
    for (const entry of this.agenda) {
      if (entry.time > this.now()) continue
      this.agenda.delete(entry)
      entry.task()
    }
  }
}

const WORLDS_KEPT = 64
const worlds = new Map<string, World>()

export function worldNamed(name = 'default') {
  const world = worlds.get(name) ?? new World()
  // Re-inserting keeps the map in order of use, so the world forgotten is the one that has been idle longest.
  worlds.delete(name)
  worlds.set(name, world)
  for (const idle of [...worlds.keys()].slice(0, -WORLDS_KEPT)) worlds.delete(idle)
  world.catchUp()
  return world
}

/** Declares a piece of state that every world has for itself, made on first use: `const carts = worldState(seedCarts)`. */
export function worldState<State>(create: (world: World) => State) {
  const states = new WeakMap<World, State>()
  return (world: World) => {
    if (!states.has(world)) states.set(world, create(world))
    return states.get(world) as State
  }
}

const lastIds = worldState(() => ({ value: 900_000 }))

/** A fresh id, above all ids of the seed data. */
export const nextId = (world: World) => ++lastIds(world).value
