// Who is a store manager, on which level, and with how many cards in stock.
import seeds from '../../data/store-managers.json' with { type: 'json' }
import { type Member, memberNamed } from '../core/accounts'
import { findById, refuse } from '../core/area'
import { type World, worldState } from '../core/world'

export interface Office {
  /** The manager's own user id. */
  id: Member['id']
  /** From 1, the top, to 3. */
  level: number
  stock: number
  superiorId?: Member['id']
  isRetired?: boolean
  /** Only a manager with a shop is listed as nearby. */
  shop?: { latitude: number; longitude: number }
}

const LEVEL_NAMES = ['一级店长', '二级店长', '三级店长']

export const levelOf = (level: number) => ({ id: 70 + level, code: `L${level}`, name: LEVEL_NAMES[level - 1] })

export const offices = worldState<Office[]>(() => structuredClone(seeds.offices))

export const activeOffices = (world: World) => offices(world).filter(({ isRetired }) => !isRetired)

export const officeOf = (world: World, { id }: Pick<Member, 'id'>) => findById(activeOffices(world), id)

export const ownOffice = (world: World, member: Member) =>
  officeOf(world, member) ?? refuse(1030040001, '您还不是有效的店长')

export function appoint(world: World, office: Office) {
  offices(world).push(office)
  memberNamed(world, office.id).user.storeManager = true
}
