// How a view that was let go comes to rest along one axis. Positions are px, times ms.

/** A flick loses about two thirds of its speed in this time. */
const SLOWING_MS = 260
/** Beyond its range it is stopped and drawn back far more quickly. */
const RETURN_MS = 60
const RESTING_SPEED = 0.02

export interface Glide {
  position: number
  /** In px a millisecond. */
  speed: number
}

export type Range = [least: number, most: number]

const clamp = (position: number, [least, most]: Range) => Math.min(Math.max(position, least), most)

export function glideOn({ position, speed }: Glide, range: Range, ms: number): Glide {
  const reached = position + speed * ms
  const overshoot = reached - clamp(reached, range)
  const left = (halting: number) => Math.exp(-ms / halting)
  return {
    position: reached - overshoot * (1 - left(RETURN_MS)),
    speed: speed * left(overshoot ? RETURN_MS : SLOWING_MS),
  }
}

export const isAtRest = ({ position, speed }: Glide, range: Range) =>
  Math.abs(speed) < RESTING_SPEED && Math.abs(position - clamp(position, range)) < 0.5
