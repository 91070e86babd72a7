// The six facilities, and how a record of the backend is recognised as one of them.
import { cellsTo, type Sprite } from '@/biz/energy/sprite'
import type { FacilityType } from '@/tamsel/api/energy/facility'
import { firstPresent, textOf } from '@/tamsel/helper/text'

export type ActivationType = 'power' | 'video' | 'compute'

export interface FacilityKind {
  kind: 'ROOM' | 'HOST' | 'SMALL' | 'MEDIUM' | 'LARGE' | 'GIANT'
  name: string
  activationType: ActivationType
  /** How many may run at once, until the backend says. */
  usualMost: number
  /** What gives the kind away in a name, and among the parts of a code. */
  word: string
  codeParts: string[]
  titleImage: string
  lockedImage: string
  activeImage: string
  /** Takes the place of `activeImage` on the stage. */
  sprite?: Sprite
}

export const art = (name: string) => `/static/compute-center/${name}.png`
export const localArt = (name: string) => `/static/compute-center-local/${name}.png`

export const LOCK_SPRITE: Sprite = { picture: art('lock-sprite'), columns: 8, rows: 6, cells: cellsTo(43), frameMs: 90 }

const running = (name: string, columns: number, rows: number, cells: number[]): Sprite => ({
  picture: art(`${name}-active-sprite`),
  columns,
  rows,
  cells,
  frameMs: 120,
})

const pictures = (name: string, suffix = '') => ({
  titleImage: art(`title-${name}`),
  lockedImage: art(`${name}-locked${suffix}`),
  activeImage: art(`${name}-active${suffix}`),
})

export const FACILITY_KINDS: readonly FacilityKind[] = [
  {
    kind: 'ROOM',
    name: '算力机房',
    activationType: 'power',
    usualMost: 1,
    word: '机房',
    codeParts: ['ROOM'],
    ...pictures('room'),
    sprite: running('room', 7, 5, cellsTo(33, [13, 20, 27])),
  },
  {
    kind: 'HOST',
    name: '算力主机',
    activationType: 'video',
    usualMost: 10,
    word: '主机',
    codeParts: ['HOST', 'MACHINE'],
    ...pictures('host'),
    lockedImage: localArt('host-locked'),
    sprite: running('host', 8, 5, cellsTo(39, [23, 31, 39])),
  },
  {
    kind: 'SMALL',
    name: '小型算力中心',
    activationType: 'compute',
    usualMost: 6,
    word: '小型',
    codeParts: ['SMALL'],
    ...pictures('small'),
    sprite: running('small', 8, 6, cellsTo(47)),
  },
  {
    kind: 'MEDIUM',
    name: '中型算力中心',
    activationType: 'compute',
    usualMost: 3,
    word: '中型',
    codeParts: ['MEDIUM'],
    ...pictures('medium', '-main'),
  },
  {
    kind: 'LARGE',
    name: '大型算力中心',
    activationType: 'compute',
    usualMost: 3,
    word: '大型',
    codeParts: ['LARGE'],
    ...pictures('large', '-main'),
  },
  {
    kind: 'GIANT',
    name: '巨型算力中心',
    activationType: 'compute',
    usualMost: 1,
    word: '巨型',
    codeParts: ['GIANT', 'HUGE'],
    ...pictures('giant'),
  },
]

/** Only pictures are chosen by these. The code that a card sends is the one that it has learnt from the backend. */
export const FACILITY_TYPE_CODES = {
  ROOM: 'COMPUTE_ROOM',
  HOST: 'COMPUTE_HOST',
  SMALL: 'SMALL_COMPUTE_CENTER',
  MEDIUM: 'MEDIUM_COMPUTE_CENTER',
  LARGE: 'LARGE_COMPUTE_CENTER',
  GIANT: 'GIANT_COMPUTE_CENTER',
} as const

export const upper = (value: unknown) => textOf(value).toUpperCase()

const nameOf = (type: FacilityType) =>
  textOf(firstPresent(type.facilityTypeName, type.facilityName, type.typeName, type.name))

const codeOf = (type: FacilityType) => upper(type.facilityTypeCode || type.typeCode)

/** The name decides before the code. A facility of no known kind is a kind of its own. */
export function facilityKindOf(type: FacilityType): string {
  const [name, code] = [nameOf(type), codeOf(type)]
  const parts = code.split('_')
  const known =
    FACILITY_KINDS.find(({ word }) => name.includes(word)) ??
    FACILITY_KINDS.find(({ codeParts }) => codeParts.some(part => parts.includes(part)))
  return known?.kind ?? (code || name)
}

/** A word in the name decides last: a newer facility may share it, as "超级算力机房" does with "算力机房". */
export const findFacility = <Type extends FacilityType>(types: Type[], wanted: FacilityType) =>
  [nameOf, codeOf, facilityKindOf]
    .map(read => types.find(type => read(type) !== '' && read(type) === read(wanted)))
    .find(Boolean)
