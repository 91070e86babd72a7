// A work's life: its price is frozen, and by the clock it is queued, made, and paid for or given back.
import type Big from 'big.js'
import type { AiOrder, AiOrderResultItem } from '@/biz/studio/api/records'
import { freeze, release, spendFrozen } from '../assets/book'
import { type Member, memberState } from '../core/accounts'
import { findById, refuse } from '../core/area'
import { nextId, type World } from '../core/world'
import { countOf, type Inputs } from './prices'
import {
  finishedWith,
  NOTE_COPY,
  noteSteps,
  publishQr,
  RESULT_AUDIO,
  RESULT_TEXT,
  RESULT_VIDEO,
  resultPicture,
} from './results'
import { pastWorks } from './seeded-works'

export interface Work extends AiOrder {
  id: number
  taskId: string
  type: string
  model: string
  status: 'pending' | 'processing' | 'completed' | 'failed'
  createTime: number
}

export interface Commission {
  type: string
  model: string
  featureKey?: string
  featureTitle?: string
  inputs: Inputs
  price: Big
  takesMs?: number
}

const REFUSED_WORD = '违禁'
/**
 * Used when a commission does not say how long it takes.
 */
const TAKES_MS = 20_000
const STEPS = 10

/** The newest first. */
export const worksOf = memberState(pastWorks)

/**
 * Searches the member's own list only, so another member's work is refused just like an id that
 * does not exist.
 */
export const ownWork = (world: World, member: Member, id: unknown) =>
  findById(worksOf(world, member), id) ?? refuse(1040002001, '作品不存在')

const isNote = (work: Work) => work.model === 'xhs-oneclick'

/**
 * The model is looked at before the type, because a note brings copy and a publishing code
 * whatever its type is. A type that is not named here, such as "tvc", gets the video.
 */
function resultsOf(work: Work, inputs: Inputs): AiOrderResultItem[] {
  const pictures = Array.from({ length: countOf(inputs) }, (_, at) => ({
    fileType: 'image',
    fileUrl: resultPicture(work.id, at),
  }))
  const copy = { fileType: 'text', content: NOTE_COPY }
  if (isNote(work) || work.model === 'xhs-rewrite') return [...pictures, copy, publishQr(String(work.id))]
  if (work.type === 'text') return [{ fileType: 'text', content: RESULT_TEXT }]
  if (work.type === 'audio') return [{ fileType: 'audio', fileUrl: RESULT_AUDIO }]
  if (work.type !== 'image') return [{ fileType: 'video', fileUrl: RESULT_VIDEO }]
  return inputs.generateCopywriting ? [...pictures, copy] : pictures
}

/**
 * Takes the price, lists the work and plans its whole course on the world's clock. With the
 * default 20 seconds it advances every 2 seconds, to 10, 20 and so on up to 90, and finishes at 20
 * seconds.
 */
export function orderWork(world: World, member: Member, { inputs, price, takesMs = TAKES_MS, ...kind }: Commission) {
  const id = nextId(world)
  const amounts = { compute: price }
  const business = { bizType: 'AI_ORDER', name: 'AI创作', bizId: id, category: 'DEDUCTION' } as const
  // This comes before the work exists: a member who is short of compute is refused here, and no
  // work is listed or planned.
  freeze(world, member, amounts, business)

  const work: Work = {
    ...kind,
    id,
    taskId: `ai_order_${id}`,
    prompt: String(inputs.prompt ?? inputs.text ?? ''),
    aspectRatio: inputs.aspectRatio as string | undefined,
    resolution: inputs.resolution as string | undefined,
    duration: inputs.duration ? `${inputs.duration}s` : undefined,
    inputParams: inputs,
    computeAmount: price.toFixed(),
    status: 'pending',
    providerStatus: 'queued',
    progress: 0,
    inspirationPublished: false,
    createTime: world.now(),
  }
  // Put at the front to keep the newest first. The list, the caller and the planned steps share
  // this one object, so it must be changed in place and not replaced.
  worksOf(world, member).unshift(work)

  function advance(progress: number) {
    Object.assign(work, { status: 'processing', providerStatus: 'running', progress })
    if (isNote(work)) work.subTasks = noteSteps(id, countOf(inputs), progress)
  }

  function finish(time: number) {
    // The prompt is judged only at the end, so a refused work is queued and processed like the
    // others until then.
    if (work.prompt?.includes(REFUSED_WORD)) {
      Object.assign(work, { status: 'failed', errMsg: 'content_policy_violation', finishTime: time, subTasks: [] })
      // Gives back the same amounts that were frozen. Exactly one of `release` and `spendFrozen`
      // runs for a work, since `finish` is planned once.
      return release(world, member, amounts, { ...business, name: 'AI创作失败退回', time })
    }
    // Brings the progress to 100 and completes a note's steps. It must run before the next line,
    // because it also sets the status to "processing".
    advance(100)
    Object.assign(work, { status: 'completed', ...finishedWith(resultsOf(work, inputs)), finishTime: time })
    spendFrozen(world, member, amounts, { ...business, time })
  }

  for (let step = 1; step <= STEPS; step++) {
    const time = work.createTime + (takesMs * step) / STEPS
    // The last step finishes the work instead of advancing it.
    world.at(time, () => (step < STEPS ? advance((100 * step) / STEPS) : finish(time)))
  }
  // Still pending here; whoever holds the object sees it change as the clock goes on.
  return work
}
