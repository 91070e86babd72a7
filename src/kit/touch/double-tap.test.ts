import { beforeEach, expect, test, vi } from 'vitest'
import type { Page } from '../pages/page'
import { livePages } from '../pages/stack'
import { stopStrayTap } from './double-tap'

const screen = document.createElement('div')
screen.innerHTML = `
  <button id="page"></button>
  <div><input id="field"><button id="besideField"></button></div>
  <div role="dialog"><button id="dialog"></button></div>
`
let now = 0

interface Tap {
  at: number
  on?: 'page' | 'field' | 'besideField' | 'dialog'
  /** An iPhone's, which also moves the page behind the finger. */
  hasKeyboard?: boolean
  /** How deep in the stack the uppermost page lies; another depth or `isNew` is another page. */
  depth?: number
  isNew?: boolean
  x?: number
  detail?: number
  pointerType?: string
}

/** The taps that get through, by their time. */
function arriving(taps: Tap[]) {
  return taps
    .filter(({ at, on = 'page', hasKeyboard, depth = 1, isNew, x = 0, detail = 1, pointerType = 'touch' }) => {
      if (isNew || livePages[0]?.depth !== depth) livePages.splice(0, 1, { isTop: true, depth } as Page)
      const [height, offsetTop] = hasKeyboard ? [500, 90] : [800, 0]
      vi.stubGlobal('visualViewport', { height, offsetTop })
      const place = { clientX: x, clientY: 300 + offsetTop }
      const tap = Object.assign(new MouseEvent('click', { ...place, detail, cancelable: true }), { pointerType })
      Object.defineProperties(tap, {
        timeStamp: { value: now + at },
        target: { value: screen.querySelector(`#${on}`) },
      })
      stopStrayTap(tap as unknown as PointerEvent)
      return !tap.defaultPrevented
    })
    .map(({ at }) => at)
}

beforeEach(() => {
  now += 10_000
  livePages.splice(0)
})

test.each<[string, Tap[], number[]]>([
  ['a question that has come', [{ at: 0 }, { at: 450, on: 'dialog' }], [0]],
  ['what lies under a sheet that has gone', [{ at: 0, on: 'dialog' }, { at: 450 }], [0]],
  [
    'a button that the keyboard has lifted there, nor does a third tap',
    [{ at: 0, on: 'field' }, ...[250, 450].map((at): Tap => ({ at, hasKeyboard: true }))],
    [0],
  ],
  ['a page that has come', [{ at: 0 }, { at: 450, depth: 2 }], [0]],
  ['a page that has taken the place of another', [{ at: 0 }, { at: 450, isNew: true }], [0]],
  [
    'a question, by its third or fourth tap',
    [{ at: 0 }, ...[350, 700, 1050].map((at): Tap => ({ at, on: 'dialog' }))],
    [0],
  ],
  ['a question, when a disabled button took the tap between', [{ at: 0 }, { at: 700, on: 'dialog', detail: 3 }], [0]],
  [
    'a question, with a mouse',
    [
      { at: 0, pointerType: 'mouse' },
      { at: 200, on: 'dialog', pointerType: 'mouse', detail: 2 },
    ],
    [0],
  ],
])('a double tap does not reach %s', (_, taps, expected) => {
  expect(arriving(taps)).toEqual(expected)
})

test.each<[string, Tap[]]>([
  ['presses one button again and again', [{ at: 0 }, { at: 150 }, { at: 300 }]],
  [
    'goes back several pages',
    [
      { at: 0, depth: 3 },
      { at: 350, depth: 2 },
      { at: 700, depth: 1 },
    ],
  ],
  [
    'goes on from a field to the button beside it, as the keyboard comes',
    [
      { at: 0, on: 'field' },
      { at: 300, on: 'besideField', hasKeyboard: true },
    ],
  ],
  [
    'goes on from a field to the one below it, with the keyboard there',
    [
      { at: 0, on: 'field', hasKeyboard: true },
      { at: 300, hasKeyboard: true },
    ],
  ],
  ['has had time to look', [{ at: 0 }, { at: 550, on: 'dialog' }]],
  ['presses elsewhere', [{ at: 0 }, { at: 300, on: 'dialog', x: 60 }]],
  [
    'clicks twice with a mouse',
    [
      { at: 0, pointerType: 'mouse' },
      { at: 300, on: 'dialog', pointerType: 'mouse' },
    ],
  ],
])('no tap is lost of whoever %s', (_, taps) => {
  expect(arriving(taps)).toEqual(taps.map(({ at }) => at))
})

test('whoever pauses after a lost tap gets through', () => {
  expect(arriving([{ at: 0 }, ...[400, 950].map((at): Tap => ({ at, on: 'dialog' }))])).toEqual([0, 950])
})
