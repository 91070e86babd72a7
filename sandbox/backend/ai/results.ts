// What the providers would make. Pictures come from a small stock, so that every result can really be downloaded.
import type { AiOrderResultItem, WorkSubTask } from '@/biz/studio/api/records'
import { PICTURE_HOST } from '../core/hosts'

/**
 * The ten names are indexed by `resultPicture`, so adding, removing or reordering one changes
 * which picture the existing works show.
 */
const STOCK = [
  ...['sunrise-over-mountains', 'cityscape-at-dusk', 'desert-island', 'national-park', 'night-with-stars'],
  ...['mount-fuji', 'bridge-at-night', 'sunset', 'camping', 'milky-way'],
]
const NOTE_PAGES = ['封面：一眼心动', '开箱第一印象', '细节放大看', '真实使用场景', '谁最适合入手', '怎么买更划算']
const QR_LIFE_S = 600

export const RESULT_VIDEO = `https://${PICTURE_HOST}/videos/orchard.mp4`
export const RESULT_AUDIO = `https://${PICTURE_HOST}/ai/voices/narration.mp3`
export const NOTE_COPY =
  '用了两周，真心想安利给你们✨\n质感比照片还好，细节处处用心，通勤和周末都用得上。\n#好物分享 #生活方式'
export const RESULT_TEXT = '清晨的山谷，薄雾未散，暖金色的阳光从山脊后升起。\n广角构图，柔和光影，细节丰富，电影质感。'

/**
 * The sum of work id and position wraps round the stock: work 1007 at position 5 gives 1012 % 10 =
 * 2, "desert-island". Up to ten pictures of one work therefore differ, and the same work gets the
 * same pictures at each call.
 */
export const resultPicture = (workId: number, at: number) =>
  `https://${PICTURE_HOST}/ai/results/${STOCK[(workId + at) % STOCK.length]}.webp`

export const publishPageUrl = (pageId: string) => `https://notes.example/publish/${pageId}`

export const publishQr = (pageId: string): AiOrderResultItem => ({
  resultRole: 'xhs_publish_qrcode',
  label: '小红书发布二维码',
  fileType: 'image',
  fileUrl: `https://${PICTURE_HOST}/ai/publish-qr/${pageId}`,
  pageUrl: publishPageUrl(pageId),
  pageId,
  expireIn: QR_LIFE_S,
})

/** The backend gives a finished video also beside the list of results. */
export const finishedWith = (results: AiOrderResultItem[]) => ({
  resultDetail: { results },
  videoUrl: results.find(({ fileType }) => fileType === 'video')?.fileUrl,
})

/** A note's steps when the work has got this far: first the outline, then picture after picture, then the copy. */
export function noteSteps(workId: number, pages: number, progress: number): WorkSubTask[] {
  // Builds one sub-task from its range of the whole work's progress. With 3 pages at progress 50,
  // the first picture (20 to 40) is completed, the second (40 to 60) is processing at 50, and the
  // third (60 to 80) is pending at 0.
  const step = (stage: WorkSubTask['stage'], at: number, [from, to]: [number, number], made: Partial<WorkSubTask>) => {
    const status: WorkSubTask['status'] = progress >= to ? 'completed' : progress >= from ? 'processing' : 'pending'
    // Outside its range a step would get a share below 0 or above 100, hence the clamp.
    const share = Math.min(100, Math.max(0, Math.round(((progress - from) / (to - from)) * 100)))
    const label = stage === 'copy' ? '笔记文案' : at === 0 ? '封面图' : '内容图'
    const common = { id: `${workId}-${stage}-${at}`, taskIndex: at + 1, stage, status, label, progress: share }
    // A title, prompt, picture or text appears only once its step is completed; until then the
    // field is absent.
    return status === 'completed' ? { ...common, ...made } : common
  }
  const each = (make: (at: number) => WorkSubTask) => Array.from({ length: pages }, (_, at) => make(at))
  const titleOf = (at: number) => NOTE_PAGES[at % NOTE_PAGES.length]
  // Pictures share the range 20 to 80 evenly. The end of one is the start of the next, and the
  // last ends at 80, where the copy begins.
  const drawnAt = (at: number) => 20 + (60 * at) / pages
  return [
    ...each(at => step('outline', at, [1, 20], { title: titleOf(at), prompt: `${titleOf(at)}，自然光，生活感构图` })),
    ...each(at => step('image', at, [drawnAt(at), drawnAt(at + 1)], { fileUrl: resultPicture(workId, at) })),
    step('copy', 0, [80, 100], { content: NOTE_COPY }),
  ]
}
