import type { Notice } from '@/tamsel/api/system/notice'
import type { Id } from '@/tamsel/request'
import noticeSeeds from '../../data/notices.json' with { type: 'json' }
import { type Member, memberNamed, memberSeed, memberState } from '../core/accounts'
import { defineArea, findById, listOf, pageOf, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { type World, worldState } from '../core/world'

const notices = worldState(world => seeded<Notice[]>(world, noticeSeeds))

const readIdsOf = memberState(
  (world, member) => new Set(memberSeed<number>(world, member, 'readNoticeIds').map(String)),
)

const noticesFor = (world: World, viewer: Member | undefined): Notice[] =>
  notices(world).map(notice => ({
    ...notice,
    readStatus: viewer ? readIdsOf(world, viewer).has(String(notice.id)) : false,
  }))

const unreadOf = (world: World, member: Member) => noticesFor(world, member).filter(({ readStatus }) => !readStatus)

export default defineArea({
  operations: {
    'GET /system/notice/my-page': ({ world, viewer, query }) => pageOf(noticesFor(world, viewer), query),

    'GET /system/notice/my-get': ({ world, viewer, query }) =>
      findById(noticesFor(world, viewer), query.id) ?? refuse(1002008001, '当前通知公告不存在'),

    'GET /system/notice/get-unread-list': ({ world, member, query }) =>
      unreadOf(world, member).slice(0, Number(query.size) || 10),

    'GET /system/notice/get-unread-count': ({ world, member }) => unreadOf(world, member).length,

    'PUT /system/notice/update-read'({ world, member, query }) {
      for (const id of listOf(query.ids)) readIdsOf(world, member).add(id)
      return true
    },
  },

  controls: {
    readAllNotices(world, { memberId }: { memberId?: Id }) {
      const readIds = readIdsOf(world, memberNamed(world, memberId))
      for (const { id } of notices(world)) readIds.add(String(id))
    },
  },
})
