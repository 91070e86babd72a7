/** One stretch of time for which a panel is active. What was asked during it counts only while it `lasts`. */
export interface Stay {
  lasts(): boolean
}

const AWAY: Stay = { lasts: () => false }

export function createStays() {
  let current = AWAY

  function begin() {
    const stay: Stay = { lasts: () => current === stay }
    current = stay
    return stay
  }

  function end() {
    current = AWAY
  }

  return { begin, end, current: () => current }
}

export type Stays = ReturnType<typeof createStays>
