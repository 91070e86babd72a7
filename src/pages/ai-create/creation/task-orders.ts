// Making a task's material. Both ways wait for the result for a while, and resolve how far the task has got.
import { type AiOrder, type CreatedOrder, type PosterTaskHandoff, ThirdPartyApi } from '@/biz/studio/api'
import { AIGC_STATUS, type PosterTaskReport } from '@/biz/studio/api/records'
import { workResultVideo } from '@/biz/studio/work-results'
import { offerStorage, peekStorage } from '@/kit/storage'
import { sleep } from '@/tamsel/helper/async'
import { unique } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { Refusal } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import type { CreationForm } from './form'
import { buying, LostOrder, NO_ORDER_NUMBER } from './lost-order'
import { filled } from './media-lists'
import { videoOrder } from './order'
import { type PosterTaskState, VIDEO_TASK } from './poster-task'
import type { CreationRules } from './rules'
import { rehostReferenceImage } from './upload'

const PICTURE_ASKS = { times: 6, everyMs: 2500 }
const VIDEO_ASKS = { times: 12, firstMs: 1200, everyMs: 5000, forgiven: 2 }

const hasEnded = (task: PosterTaskHandoff | null | undefined) =>
  task?.aigcStatus === AIGC_STATUS.generated || task?.aigcStatus === AIGC_STATUS.failed

/** "ai_order_123" is the task of order 123. */
export function orderIdsOf(answer: CreatedOrder | null) {
  const { orderId, record, id, taskId } = typeof answer === 'object' ? (answer ?? {}) : { taskId: String(answer) }
  const aiOrderId = [orderId, record?.id, id, taskId]
    .map(value => textOf(value).replace(/^ai_order_/, ''))
    .find(digits => /^\d*[1-9]\d*$/.test(digits))
  const numbered = orderId || record?.id
  return {
    aiOrderId: Number.isSafeInteger(Number(aiOrderId)) ? Number(aiOrderId) : aiOrderId,
    taskId: taskId || (numbered ? `ai_order_${numbered}` : aiOrderId),
  }
}

interface Material extends Partial<ReturnType<typeof orderIdsOf>> {
  /** The member has been told that it takes longer. */
  isLate?: boolean
}

const BOUGHT_KEY = 'poster_task_ai_create_bought_v1'

/** By a task's token, the material that is paid for, until its end is known. The app may be started anew meanwhile. */
const bought = new Map(Object.entries(fieldsOf(peekStorage(BOUGHT_KEY)) as Record<string, Material>))

export const boughtMaterial = ({ handoffToken }: PosterTaskState) => bought.get(handoffToken)

function remember({ handoffToken }: PosterTaskState, material: Material | undefined) {
  if (material) bought.set(handoffToken, material)
  else bought.delete(handoffToken)
  offerStorage(BOUGHT_KEY, Object.fromEntries(bought))
}

/**
 * The task itself says whether its material is being made. It may have been ordered from another phone, which alone knows
 * the order; and an order that is known here may not have been reported yet.
 */
export function followTask(task: PosterTaskState, handoff: PosterTaskHandoff) {
  const known = boughtMaterial(task)
  if (handoff.aigcStatus === AIGC_STATUS.generating) remember(task, { ...known, isLate: true })
  else if (hasEnded(handoff) || !known?.taskId) remember(task, undefined)
}

function orderPictures({ handoffToken }: PosterTaskState, form: CreationForm) {
  const { prompt, images, aspectRatio, resolution, imageCount } = form
  const order = { handoffToken, prompt: prompt.trim(), imageUrls: filled(images), aspectRatio, resolution, imageCount }
  return buying(ThirdPartyApi.generatePosterTaskAigc(order))
}

/** Asks the task itself how far its material has got. */
async function waitForTask(task: PosterTaskState, material: Material, handoff: PosterTaskHandoff | null = null) {
  remember(task, material)
  for (let ask = 0; ask < (material.isLate ? 1 : PICTURE_ASKS.times) && !hasEnded(handoff); ask++) {
    await sleep(PICTURE_ASKS.everyMs)
    handoff = await ThirdPartyApi.getPosterTaskAiHandoffContext({ handoffToken: task.handoffToken }).catch(error => {
      console.warn('[AI Create] 贴图号任务素材状态轮询失败', error)
      return null
    })
  }
  remember(task, hasEnded(handoff) ? undefined : { ...material, isLate: true })
  return handoff
}

/** They are bought once: when they are late, it goes on with waiting. */
export async function makeTaskPictures(task: PosterTaskState, form: CreationForm) {
  const known = boughtMaterial(task)
  return known ? waitForTask(task, known) : waitForTask(task, {}, await orderPictures(task, form))
}

/** Its pictures may come late: what was agreed to is ordered, and only for the member who has agreed. */
async function orderVideo(rules: CreationRules, form: CreationForm) {
  const user = useUserStore()
  const buyer = user.memberId
  const agreed = videoOrder(rules, form)
  const copies = new Map<string, string>()
  for (const url of unique(filled([form.image, ...form.images]))) copies.set(url, await rehostReferenceImage(url))
  // Each stands in for its own picture only: the form may show one, and a hidden one would go into the next video, too.
  form.image = copies.get(form.image) ?? form.image
  form.images = form.images.map(url => copies.get(url) ?? url)
  const imageUrls = unique([...copies.values()])
  if (user.memberId !== buyer) throw new Error('The buyer has gone')
  const order = { ...agreed, image: imageUrls[0], imageUrls }
  const ids = orderIdsOf(await buying(ThirdPartyApi.generateVideo(order)))
  if (!ids.taskId) throw new LostOrder(NO_ORDER_NUMBER)
  return ids
}

const statusOf = (work: AiOrder) => textOf(work.status).toLowerCase()

/** The work as it was last heard of. */
async function waitForVideo({ taskId, isLate }: Material) {
  let work: AiOrder = {}
  for (let ask = 0; ask < (isLate ? 1 : VIDEO_ASKS.times); ask++) {
    await sleep(ask === 0 ? VIDEO_ASKS.firstMs : VIDEO_ASKS.everyMs)
    try {
      work = (await ThirdPartyApi.getResult({ taskId })) ?? work
    } catch (error) {
      // A late work that the backend no longer has was deleted, and never comes.
      if (isLate && error instanceof Refusal) return { status: 'failed' }
      if (ask >= VIDEO_ASKS.forgiven) break
    }
    if (['completed', 'failed'].includes(statusOf(work)) || workResultVideo(work)) break
  }
  return work
}

const PENDING = { aigcStatus: AIGC_STATUS.generating, copy: '视频正在TavAI生成中，完成后会自动同步到视频号任务。' }

function outcomeOf(work: AiOrder): Partial<PosterTaskReport> {
  if (statusOf(work) === 'failed')
    return { aigcStatus: AIGC_STATUS.failed, aigcFailReason: textOf(work.errMsg || work.message) || '视频生成失败' }
  const videoUrl = workResultVideo(work)
  if (!videoUrl) return PENDING
  const copy = `视频已在TavAI生成完成，可前往我的作品下载并发布到视频号。\n${videoUrl}`
  return { copy, imageUrls: [], videoUrl, videoUrls: [videoUrl] }
}

/** The video is bought once: after a failed report, or when it was late, it goes on from there. */
export async function makeTaskVideo(task: PosterTaskState, rules: CreationRules, form: CreationForm) {
  const { handoffToken, enrollId, productName } = task
  const video = boughtMaterial(task) ?? (await orderVideo(rules, form))
  if (!video.taskId) return waitForTask(task, video)
  remember(task, video)
  const title = `${productName} 视频号带货素材`.trim()
  const report = (outcome: Partial<PosterTaskReport>) =>
    ThirdPartyApi.savePosterTaskAigcResult({
      ...outcome,
      handoffToken,
      enrollId,
      aiOrderId: video.aiOrderId,
      title,
      taskType: VIDEO_TASK,
    })

  await report(PENDING)
  const outcome = outcomeOf(await waitForVideo(video))
  const result = await report(outcome)
  remember(task, outcome === PENDING ? { ...video, isLate: true } : undefined)
  return result
}
