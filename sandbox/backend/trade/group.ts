/*
 * Decides whether a member may join a group purchase, and gives paid orders their places. A group
 * is its head's place plus the places whose headId points at it; they live among the promotion
 * activities. checkCanJoin runs when an order is settled, takeGroupPlace when it is paid, and both
 * judge the group through openHead because it may change in between.
 */
import type { Id } from '@/tamsel/request'
import type { Member } from '../core/accounts'
import { findById, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { activities, failWhenDue, GROUP_STATUS, type GroupPlace } from '../promotion/activities'

const TIME_TO_FILL_MS = 24 * 3_600_000

interface Joining {
  member: Member
  activityId: number
  /** The group to join; without one the member opens a new group. */
  headId?: Id | null
}

/**
 * The head is matched as an object, since its own headId is 0 and doesn't point at itself.
 */
const placesOf = (world: World, head: GroupPlace) =>
  activities(world).combinationRecords.filter(place => place === head || place.headId === head.id)

function openHead(world: World, { activityId, headId }: Joining) {
  const head = findById(activities(world).combinationRecords, headId)
  // The group must belong to the same activity, still be running and not have expired. A full
  // group is ruled out by its status, which takeGroupPlace changes from RUNNING when the last
  // place is taken.
  const isOpen =
    head?.activityId === activityId && head.status === GROUP_STATUS.RUNNING && head.expireTime > world.now()
  return isOpen ? head : undefined
}

export function checkCanJoin(world: World, joining: Joining) {
  // Opening a new group needs no check, and orders that have nothing to do with groups leave by
  // this way too.
  if (!joining.headId) return
  const head = openHead(world, joining) ?? refuse(1013011001, '该团已满员或已结束')
  if (placesOf(world, head).some(({ memberId }) => memberId === joining.member.id)) refuse(1013011002, '您已参加过该团')
}

/** Gives a paid order its place. When the group has filled up or ended since ordering, the member heads a new one. */
export function takeGroupPlace(world: World, joining: Joining, orderId: Id, onFailed: () => void) {
  const { combination, combinationRecords } = activities(world)
  const { member, activityId } = joining
  const head = openHead(world, joining)
  const place: GroupPlace = {
    id: nextId(world),
    headId: head?.id ?? 0,
    activityId,
    orderId,
    memberId: member.id,
    nickname: member.user.nickname,
    avatar: member.user.avatar,
    status: GROUP_STATUS.RUNNING,
    userSize: findById(combination, activityId)?.userSize ?? 2,
    userCount: 1,
    expireTime: head?.expireTime ?? world.now() + TIME_TO_FILL_MS,
  }
  // Added before the places are counted, so the count below includes the newcomer. A newcomer
  // without an open group becomes the head and is counted alone.
  combinationRecords.push(place)

  const places = placesOf(world, head ?? place)
  // With a size of 2, the first place gives 1 < 2 and the group keeps running; the second gives 2,
  // and both places turn to SUCCEEDED. Every place carries the count and status, so all are
  // updated together.
  const status = places.length < place.userSize ? GROUP_STATUS.RUNNING : GROUP_STATUS.SUCCEEDED
  for (const each of places) Object.assign(each, { userCount: places.length, status })
  // The handler that lifecycle passes refunds the order behind this place.
  failWhenDue(world, place, onFailed)
  return place
}
