// Listing and deleting a member's works, and the square where published ones are seen by all.
import { members } from '../core/accounts'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { type World, worldState } from '../core/world'
import { authorsWorks } from './seeded-works'
import { ownWork, type Work, worksOf } from './work'

const seededSquare = worldState(authorsWorks)

const isUnderWay = ({ status }: Work) => status === 'pending' || status === 'processing'
/**
 * No status lets any work through. Asking for processing also finds pending works, so one that is
 * still queued is not missing from the list.
 */
const hasStatus = (work: Work, status?: string) =>
  !status || (status === 'processing' ? isUnderWay(work) : work.status === status)
/**
 * digital is judged by the model and not by the type: a video made on infinite-talk2 is found
 * under digital and under video alike.
 */
const hasType = ({ type, model }: Work, wanted?: string) =>
  !wanted || (wanted === 'digital' ? /digital|infinite-talk/.test(model) : type === wanted)
/**
 * Looks in title and prompt together, ignoring case. Without words the empty search matches any
 * work.
 */
const mentions = ({ featureTitle = '', prompt }: Work, words = '') =>
  `${featureTitle} ${prompt}`.toLowerCase().includes(words.toLowerCase())

/** The latest first, and without what only the owner may know. */
function square(world: World) {
  // The author's name and picture are put on a copy at reading time, so a changed nickname shows
  // at once and the stored work stays as it was.
  const published = members(world).flatMap(member =>
    worksOf(world, member)
      .filter(work => work.inspirationPublished)
      .map((work): Work => ({ ...work, authorName: member.user.nickname, authorAvatar: member.user.avatar })),
  )
  return [...published, ...seededSquare(world)]
    .sort((one, other) => Number(other.publishTime) - Number(one.publishTime))
    .map((work): Work => {
      // The publishing code and the amount spent are left out of the copy alone; the owner still
      // gets them from the stored work.
      const results = work.resultDetail?.results?.filter(({ resultRole }) => resultRole !== 'xhs_publish_qrcode')
      return { ...work, computeAmount: null, resultDetail: { results } }
    })
}

export default defineArea({
  operations: {
    'GET /ai/order/page'({ world, member, query }) {
      const fits = (work: Work) =>
        hasStatus(work, query.status) && hasType(work, query.type) && mentions(work, query.prompt)
      // Filtering comes before paging, so pages are cut from the matching works.
      return pageOf(worksOf(world, member).filter(fits), query)
    },

    'DELETE /ai/order/delete'({ world, member, query }: Call) {
      const work = ownWork(world, member, query.id)
      // Checked before the list is touched, so a refused deletion changes nothing.
      if (isUnderWay(work)) refuse(1040002003, '生成中的作品不能删除')
      const works = worksOf(world, member)
      // Removes the work in place, which relies on worksOf handing out the member's stored list
      // and not a copy.
      works.splice(works.indexOf(work), 1)
      return true
    },

    'GET /ai/order/inspiration/page'({ world, query }) {
      const fits = (work: Work) => hasType(work, query.type) && mentions(work, query.keyword)
      return pageOf(square(world).filter(fits), query)
    },

    'GET /ai/order/inspiration/get': ({ world, query }) =>
      findById(square(world), query.id) ?? refuse(1040002004, '灵感作品不存在或已下架'),

    'PUT /ai/order/inspiration/publish'({ world, member, query }) {
      const work = ownWork(world, member, query.id)
      if (work.status !== 'completed') refuse(1040002005, '只有已完成的作品可以发布')
      // Any value other than the text true withdraws the work and clears its time. Publishing
      // again sets a new time, which moves the work to the front of the square.
      work.inspirationPublished = query.published === 'true'
      work.publishTime = work.inspirationPublished ? world.now() : undefined
      return true
    },
  },
})
