// Works that were made before the world began: a member's past ones, and those of the square's authors.
import type { AiOrderResultItem } from '@/biz/studio/api/records'
import seeds from '../../data/ai-works.json' with { type: 'json' }
import type { Member } from '../core/accounts'
import { PICTURE_HOST } from '../core/hosts'
import type { World } from '../core/world'
import { finishedWith, NOTE_COPY, noteSteps, publishQr, RESULT_VIDEO } from './results'
import type { Work } from './work'

const HOUR_MS = 3_600_000
/**
 * How many past works a member has, by member id. A member who is not listed starts with none.
 */
const PAST_WORKS: Record<string, number> = { 10001: 25, 10005: 200 }
const SQUARE_WORKS = 30
const SQUARE_FIRST_MOTIF = 6
const FAILURES = ['content_policy_violation', '生成超时，算力已退回']

const STILL = { type: 'image', aspectRatio: '1:1', resolution: '2k', computeAmount: '12.5' }
const MOVING = { type: 'video', aspectRatio: '16:9', resolution: '720p', duration: '10s', computeAmount: '60' }
/**
 * What a motif's `kind` stands for. Fields after the spread win, so "digital" costs 45 instead of
 * 60, and "tvc" has a type of its own.
 */
const KINDS = {
  image: { ...STILL, model: 'gpt-image2', featureTitle: '生图/改图' },
  product: { ...STILL, model: 'gpt-image2', featureTitle: '商品主图' },
  note: { ...STILL, model: 'xhs-oneclick', featureTitle: 'AI爆款图文' },
  video: { ...MOVING, model: 'xskill-super-seed2-lite', featureTitle: '一句话创作视频' },
  digital: { ...MOVING, model: 'digital-human', featureTitle: '数字人形象', computeAmount: '45' },
  tvc: { ...MOVING, type: 'tvc', model: 'tvc', featureTitle: '品牌广告片' },
  text: { type: 'text', model: 'prompt-reverse', featureTitle: '提示词反推', computeAmount: '2' },
}

type Motif = { picture: string; prompt: string; kind: keyof typeof KINDS }

/**
 * Starts over at the end of the list: with 2 items, position 5 gives the second. The list must not
 * be empty, or the result is undefined in spite of the cast.
 */
const inTurn = <Item>(items: Item[], at: number) => items[at % items.length] as Item

function resultsOf(id: number, { kind, prompt }: Motif, picture: string): AiOrderResultItem[] {
  const image = { fileType: 'image', fileUrl: picture }
  if (kind === 'note') return [image, { fileType: 'text', content: NOTE_COPY }, publishQr(String(id))]
  if (kind === 'text') return [{ fileType: 'text', content: `${prompt}。\n居中构图，柔和光影，细节丰富。` }]
  // Notes also have the type "image", so they must be dealt with before this line. What is left is
  // one picture for "image" and "product", and the video for the other kinds.
  return KINDS[kind].type === 'image' ? [image] : [{ fileType: 'video', fileUrl: RESULT_VIDEO }]
}

/**
 * Builds a work that is already completed, with its fields in the shape `orderWork` gives them.
 * The callers spread it and override what differs, such as a failure or an author.
 */
function finishedWork(id: number, motifIndex: number, createTime: number): Work {
  const motif = inTurn(seeds.motifs as Motif[], motifIndex)
  const kind = KINDS[motif.kind]
  const picture = `https://${PICTURE_HOST}/ai/${motif.picture}.webp`
  // One page at progress 100 gives three completed steps: outline, picture and copy. The picture
  // step comes with a stock picture, which is exchanged below for the motif's own, so that step
  // and result agree.
  const steps = motif.kind === 'note' ? noteSteps(id, 1, 100) : []
  return {
    ...kind,
    id,
    taskId: `ai_order_${id}`,
    prompt: motif.prompt,
    // What is not a picture itself was made from one.
    inputParams: { prompt: motif.prompt, ...(kind.type === 'image' ? { imageCount: 1 } : { image: picture }) },
    status: 'completed',
    ...finishedWith(resultsOf(id, motif, picture)),
    subTasks: steps.map(step => (step.fileUrl ? { ...step, fileUrl: picture } : step)),
    inspirationPublished: false,
    createTime,
    finishTime: createTime + 95_000,
  }
}

/** Every ninth has failed. */
export const pastWorks = (world: World, member: Member) =>
  Array.from({ length: PAST_WORKS[member.id] ?? 0 }, (_, at): Work => {
    // Ids fall as the works get older, so the list is newest first by id and by time. For member
    // 10001 they run from 10001999, two hours ago, down to 10001975, about 177 hours ago.
    const work = finishedWork(Number(member.id) * 1000 + 999 - at, at, world.now() - (2 + at * 7.3) * HOUR_MS)
    // Of 25 works these are the positions 4, 13 and 22.
    if (at % 9 !== 4) return work
    // The spread of `finishedWith([])` empties the results and clears the video address that the
    // completed work brought along.
    return { ...work, status: 'failed', errMsg: inTurn(FAILURES, at), ...finishedWith([]), subTasks: [] }
  })

/** They begin further on in the motifs, so that the square opens with other pictures than the home page. */
export const authorsWorks = (world: World) =>
  Array.from({ length: SQUARE_WORKS }, (_, at): Work => {
    const { name, avatar } = inTurn(seeds.authors, at)
    // Each work is created an hour before it is published, and finished 95 seconds after its
    // creation, so its three times stay in order. The ids run from 7000999 down to 7000970, apart
    // from those of the members' past works.
    const publishTime = world.now() - (1 + at * 5.1) * HOUR_MS
    return {
      ...finishedWork(7_000_999 - at, SQUARE_FIRST_MOTIF + at, publishTime - HOUR_MS),
      authorName: name,
      authorAvatar: `https://${PICTURE_HOST}/avatars/${avatar}.webp`,
      publishTime,
    }
  })
