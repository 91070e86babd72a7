/*
 * Shows group purchases: open heads, one group's detail, a member's own places and a summary. All
 * of them read through `placesOf`, which first makes sure that seeded orders have taken their
 * places. Public answers go through `recordOf`, and an order id is added back only for the member
 * it belongs to.
 */
import type { CombinationRecordDetail } from '@/tamsel/api/promotion/combination'
import { members } from '../core/accounts'
import { defineArea, findById, pageOf, refuse } from '../core/area'
import type { World } from '../core/world'
import { findSpu } from '../product/catalogue'
import { ordersOf } from '../trade/history'
import { activities, type GroupPlace } from './activities'

const SUMMARY_AVATARS = 7

function placesOf(world: World) {
  // A seeded group order takes its place when the member's orders are first read.
  for (const member of members(world)) ordersOf(world, member)
  return activities(world).combinationRecords
}

const unknownGroup = () => refuse(1013011000, '拼团不存在')

function goodsOf(world: World, { activityId }: GroupPlace) {
  const activity = findById(activities(world).combination, activityId) ?? unknownGroup()
  return { activity, spu: findSpu(world, activity.spuId) ?? unknownGroup() }
}

/** A place as anybody may see it: whose it is, and by which order, stays hidden. */
function recordOf(world: World, place: GroupPlace) {
  // Taking the two fields out by name keeps them from the rest, which goes into the answer.
  const { memberId, orderId, ...record } = place
  const { activity, spu } = goodsOf(world, place)
  return { ...record, spuName: spu.name, picUrl: spu.picUrl, combinationPrice: activity.combinationPrice }
}

export default defineArea({
  operations: {
    'GET /promotion/combination-record/get-head-list': ({ world, query }) =>
      placesOf(world)
        .filter(({ headId, activityId }) => headId === 0 && activityId === Number(query.activityId))
        .filter(({ status }) => status === Number(query.status))
        .slice(0, Number(query.count))
        .map(head => recordOf(world, head)),

    'GET /promotion/combination-record/get-detail'({ world, viewer, query }): CombinationRecordDetail {
      const place = findById(placesOf(world), query.id) ?? unknownGroup()
      // A head has `headId` 0, which finds no place, so it stands for itself. For place 6 with
      // `headId` 5, the head is 5, and either id leads to the same group.
      const head = findById(placesOf(world), place.headId) ?? place
      const others = placesOf(world).filter(({ headId }) => headId === head.id)
      // The order id comes from the viewer's own place, be it head or member, and stays undefined
      // for guests and outsiders.
      return {
        headRecord: recordOf(world, head),
        memberRecords: others.map(other => recordOf(world, other)),
        orderId: viewer && [head, ...others].find(({ memberId }) => memberId === viewer.id)?.orderId,
        goods: { subtitle: goodsOf(world, head).spu.introduction },
      }
    },

    'GET /promotion/combination-record/page'({ world, member, query }) {
      // The status arrives as text, so '0' is a real filter for running groups; only a missing or
      // empty one lets all through.
      const own = placesOf(world)
        .filter(({ memberId, status }) => memberId === member.id && (!query.status || status === Number(query.status)))
        .map(place => ({ ...recordOf(world, place), orderId: place.orderId }))
      // Later places stand further back, so reversing shows them first. `own` is a new array,
      // which leaves the shared records in order.
      return pageOf(own.reverse(), query)
    },

    'GET /promotion/combination-record/get-summary'({ world }) {
      // Places without an avatar are skipped here but still counted: of 10 places with 8 avatars,
      // the last 7 are shown and `userCount` is 10.
      const avatars = placesOf(world).flatMap(({ avatar }) => avatar || [])
      return { avatars: avatars.slice(-SUMMARY_AVATARS), userCount: placesOf(world).length }
    },
  },
})
