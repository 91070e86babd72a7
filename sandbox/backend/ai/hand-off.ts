// What comes to the creation page from outside: promotion tasks of the shopping mini program, a shop product, voices.
import type { PosterTaskHandoff, PosterTaskOrder, PosterTaskReport, WxShopProduct } from '@/biz/studio/api/records'
import seeds from '../../data/ai-tools.json' with { type: 'json' }
import { type Member, memberState } from '../core/accounts'
import { type Call, defineArea, pageOf, refuse } from '../core/area'
import { PICTURE_HOST } from '../core/hosts'
import { seeded } from '../core/seed'
import type { World } from '../core/world'
import { orderedTool } from './prices'
import { NOTE_COPY, resultPicture } from './results'
import { orderWork } from './work'

/**
 * The values of aigcStatus. A task without one has not been started, and a failed one may be
 * ordered again.
 */
const [GENERATING, GENERATED, FAILED] = [10, 20, 30]
/** The page stops asking after 15 s. */
const PICTURE_TASK_MS = 10_000

const pictures = [1, 2].map(at => `https://${PICTURE_HOST}/goods/airfryer-${at}.webp`)

const PRODUCT: WxShopProduct = {
  productId: '88001',
  title: '可视空气炸锅 5L',
  sellingPoint: ['少油更酥脆', '可视窗口不用翻面'],
  promotionLink: 'https://shop.example/p/88001',
  headImgs: pictures,
}

/**
 * The fields come last, so they can add to the defaults or replace them. Task 301 gets enrollId
 * 5301.
 */
const task = (taskId: number, taskType: string, fields: PosterTaskHandoff = {}): PosterTaskHandoff => ({
  taskId,
  enrollId: taskId + 5000,
  taskType,
  productName: PRODUCT.title,
  taskImageUrls: pictures,
  ...fields,
})

/**
 * The tasks are kept by their hand-off token. The handlers below change these objects in place, so
 * a later request with the same token sees the progress.
 */
const tasksOf = memberState(
  () =>
    new Map([
      ['picture-task', task(301, 'TIE_TU_HAO', { prompt: '为可视空气炸锅写一篇种草图文，突出少油和好清洗' })],
      ['video-task', task(302, 'VIDEO_ACCOUNT')],
      ['finished-task', task(303, 'TIE_TU_HAO', { aigcStatus: GENERATED, title: '厨房新宠', copy: NOTE_COPY })],
    ]),
)

/**
 * A missing token finds no task and is refused like an expired one.
 */
const taskOf = (world: World, member: Member, token = '') =>
  tasksOf(world, member).get(token) ?? refuse(1041001001, '任务交接凭证已过期')

export default defineArea({
  operations: {
    'GET /member/wx-shop-task/ai-handoff/get': ({ world, member, query }) => taskOf(world, member, query.handoffToken),

    'POST /member/wx-shop-task/aigc-generate'({ world, member, body }: Call<PosterTaskOrder>) {
      // The token is split off, so the work records just the inputs of the order.
      const { handoffToken, ...inputs } = body
      const held = taskOf(world, member, handoffToken)
      // One order at a time, and none after success; a failed task passes and may try again.
      if (held.aigcStatus === GENERATING || held.aigcStatus === GENERATED)
        refuse(1041001002, '任务素材已提交，请勿重复生成')
      // Priced as the ordinary capability order would be, so the hand-off costs the same.
      const { tool, price } = orderedTool({ capabilityCode: 'xhs-oneclick', inputs })
      const commission = { type: tool.type, model: tool.code, featureTitle: tool.name, inputs, price }
      // The work takes as long as the timer below, so that work and task finish together.
      const work = orderWork(world, member, { ...commission, takesMs: PICTURE_TASK_MS })
      // The outcome is read when the time has come, not now: the work may have failed by then, and
      // the task has to follow it.
      world.at(work.createTime + PICTURE_TASK_MS, () => {
        // One address for each picture ordered: an imageCount of 3 gives positions 0, 1 and 2.
        const generatedImageUrls = Array.from({ length: inputs.imageCount }, (_, at) => resultPicture(work.id, at))
        const made = { aigcStatus: GENERATED, copy: NOTE_COPY, generatedImageUrls }
        Object.assign(
          held,
          work.status === 'failed' ? { aigcStatus: FAILED, aigcFailReason: '内容安全校验未通过' } : made,
        )
      })
      // Answers at once with the task under way. It is the same object the timer changes later, so
      // asking again by token brings the result.
      return Object.assign(held, { aigcStatus: GENERATING })
    },

    'POST /member/wx-shop-task/aigc-result'({ world, member, body }: Call<PosterTaskReport>) {
      // A report without a status counts as generated. The video addresses arrive as videoUrls but
      // are kept as generatedVideoUrls.
      const { handoffToken, aigcStatus = GENERATED, aigcFailReason, title, copy, videoUrls: generatedVideoUrls } = body
      // Fields the report leaves out are still listed here as undefined, and the assignment below
      // then clears what the task held under them.
      const reported = { aigcStatus, aigcFailReason, title, copy, generatedVideoUrls }
      return Object.assign(taskOf(world, member, handoffToken), reported)
    },

    'GET /member/user/wechat-channel/product-detail': ({ query }) =>
      query.productId === PRODUCT.productId ? PRODUCT : refuse(1041002001, '商品不存在或已下架'),

    'GET /ai/asset/page': ({ world, member, query }) =>
      pageOf(member.id === 10001 && query.assetType === 'voice' ? seeded<object[]>(world, seeds.voices) : [], query),
  },
})
