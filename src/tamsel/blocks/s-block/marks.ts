import { ancestorMark } from '@/kit/ancestor-mark'

/** The block paints its own background. */
export const vOwnGround = ancestorMark('.s-block', 'own-ground')

/** The block places itself altogether. */
export const vOwnBox = ancestorMark('.s-block', 'own-box')

/** A button floats over the page's `.blocks`. */
export const vFloatMenu = ancestorMark('.blocks', 'float-menu')
