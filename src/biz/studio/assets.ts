// Materials: what finished works have made, ready to be used in the next one.
import type { BackendTime } from '@/tamsel/api/values'
import { textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'
import type { AiWorkView } from './work-view'

interface AssetRecord {
  id?: Id
  assetType?: string
  assetName?: string
  imageUrl?: string
  coverImage?: string
  videoUrl?: string
  audioUrl?: string
  content?: string
  remarks?: string
  sourceOrderId?: Id
  createTime?: BackendTime
}

/**
 * The normalized form: the fields below are texts, empty where nothing was found, while the
 * inherited ones stay as they came.
 */
export interface AiAsset extends AssetRecord {
  assetType: string
  assetName: string
  typeName: string
  mediaUrl: string
  previewImage: string
  textContent: string
}

/**
 * The order here is also the order of the tabs, after '全部'.
 */
const ASSET_TYPE_NAMES = new Map(Object.entries({ image: '图片', video: '视频', audio: '音频', text: '文案' }))

export const ASSET_TYPE_TABS = [
  { label: '全部', value: '' },
  ...[...ASSET_TYPE_NAMES].map(([value, label]) => ({ label, value })),
]

export function normalizeAiAsset(record: AssetRecord = {}): AiAsset {
  const { imageUrl, coverImage, videoUrl, audioUrl } = record
  // 'IMAGE' and 'image' are the same type. An unknown type keeps its word, is named '素材' and gets
  // no `mediaUrl`.
  const assetType = textOf(record.assetType).toLowerCase()
  const typeName = ASSET_TYPE_NAMES.get(assetType) ?? '素材'
  // A Map finds nothing for a type such as 'constructor', where a plain object would find an
  // inherited member.
  const media = new Map(Object.entries({ image: imageUrl || coverImage, video: videoUrl, audio: audioUrl }))
  // The record is spread first, so that the derived fields replace its raw ones.
  return {
    ...record,
    assetType,
    typeName,
    assetName: record.assetName || typeName,
    mediaUrl: media.get(assetType) || '',
    previewImage: (assetType === 'image' ? imageUrl || coverImage : coverImage || imageUrl) || '',
    textContent: record.content || record.remarks || '',
  }
}

function assetsOf(work: AiWorkView) {
  const name = work.featureTitle || work.displayType || '创作成品'
  // `fields` comes last, so a numbered name replaces the plain one. The part keeps ids apart
  // within a work, as in 'order-7-image-0'.
  const asset = (part: string, fields: AssetRecord) =>
    normalizeAiAsset({
      id: `order-${work.id}-${part}`,
      assetName: name,
      sourceOrderId: work.id,
      createTime: work.createTime,
      ...fields,
    })
  /** Those of a kind that a work makes several of are numbered. */
  const listed = (assetType: 'image' | 'audio', urls: string[]) =>
    urls.map((url, at) =>
      asset(`${assetType}-${at}`, {
        assetType,
        [`${assetType}Url`]: url,
        assetName: urls.length > 1 ? `${name} ${at + 1}` : name,
      }),
    )
  // Empty addresses go before numbering: `['a', '', 'b']` gives names ending in 1 and 2, with no
  // gap.
  const assets = listed('image', work.resultImages.filter(Boolean))
  // The work's preview becomes the cover, which `normalizeAiAsset` prefers for anything but a
  // picture.
  if (work.resultVideo)
    assets.push(asset('video', { assetType: 'video', videoUrl: work.resultVideo, coverImage: work.previewImage }))
  assets.push(...listed('audio', work.resultAudios))
  if (work.resultText) assets.push(asset('text', { assetType: 'text', content: work.resultText }))
  return assets
}

/**
 * Unfinished works give nothing; a finished one gives its pictures, video, audio and text in that
 * order.
 */
export const worksToAssets = (works: AiWorkView[]) =>
  works.filter(({ status }) => status === 'completed').flatMap(assetsOf)
