// How a member finds a store manager, checks one, or learns how to become one.
import type { ActiveStoreManager, NearbyManager } from '@/tamsel/api/energy/store-manager'
import seeds from '../../data/store-managers.json' with { type: 'json' }
import { type Position, whereaboutsOf } from '../app/device'
import { memberNamed } from '../core/accounts'
import { defineArea } from '../core/area'
import type { World } from '../core/world'
import { contactOf } from '../member/contact'
import { activeOffices, levelOf, type Office, offices } from './offices'

const KM_PER_DEGREE = 111.2

/** On a flat map, which is close enough within a province. */
function kmBetween(one: Position, other: Position) {
  const narrowing = Math.cos((one.latitude * Math.PI) / 180)
  const degrees = Math.hypot(other.latitude - one.latitude, (other.longitude - one.longitude) * narrowing)
  return Number((degrees * KM_PER_DEGREE).toFixed(2))
}

function profileOf(world: World, { id, level }: Office): ActiveStoreManager {
  const member = memberNamed(world, id)
  const { nickname, avatar } = member.user
  const { code, name } = levelOf(level)
  return { uid: id, nickname, avatar, ...contactOf(world, member), managerLevelCode: code, managerLevelName: name }
}

export default defineArea({
  operations: {
    'GET /energy/store-manager/nearby'({ world, member }): NearbyManager[] {
      const { position } = whereaboutsOf(world, member)
      return offices(world)
        .flatMap(({ id, shop }) => {
          const { nickname, avatar } = memberNamed(world, id).user
          return position && shop ? [{ userId: id, nickname, avatar, distanceKm: kmBetween(position, shop) }] : []
        })
        .sort((one, other) => one.distanceKm - other.distanceKm)
    },

    'GET /member/user-profile/store-manager/search': ({ world, member: _signedIn, query }) =>
      activeOffices(world)
        .map(office => profileOf(world, office))
        .filter(hit =>
          (['uid', 'qq', 'wechat'] as const).some(field => query[field] && query[field] === String(hit[field])),
        ),

    'GET /energy/store-manager/application/info': ({ member: _signedIn }) => seeds.application,
  },
})
