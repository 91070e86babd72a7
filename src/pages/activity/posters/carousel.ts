// Where each poster of the ring stands.

/** The index so many steps on, round the ring. */
export const stepped = (index: number, steps: number, count: number) => (((index + steps) % count) + count) % count

/** 0 in front, 1 for the next, -1 for the previous, and 2 or -2 out of sight. Of two, the other one is the next. */
export function placeOf(index: number, current: number, count: number) {
  const ahead = stepped(index, -current, count)
  return ahead <= count / 2 ? Math.min(ahead, 2) : Math.max(ahead - count, -2)
}

/** The posters on the cards behind the ring, the furthest first. */
export const cardsBehind = (current: number, count: number) =>
  [2, 1].filter(steps => steps < count).map(steps => ({ steps, index: stepped(current, steps, count) }))
