// What a member has made before, to make something new from.
import { worksToAssets } from '@/biz/studio/assets'
import { holdsKeyword } from '@/biz/studio/words'
import { fetchCompletedWorks } from '@/biz/studio/work-list'
import { NO_LOADING } from '@/tamsel/api/options'
import type { ListOrPage } from '@/tamsel/api/values'
import { itemsOf } from '@/tamsel/helper/list'
import { type Id, request, unwrap } from '@/tamsel/request'

export interface VoiceAsset {
  id: Id
  assetName?: string
  audioUrl: string
  createTime?: number | string
}

/** The keyword looks at names. `searchText` is for narrowing the loaded list while the member types. */
export async function loadFinishedAssets(assetType: string, keyword = '') {
  return (await fetchCompletedWorks()).flatMap(work =>
    worksToAssets([work])
      .filter(asset => asset.assetType === assetType && asset.mediaUrl && holdsKeyword(asset.assetName, keyword))
      .map(asset => ({ ...asset, searchText: [asset.assetName, work.model, work.prompt].join(' ') })),
  )
}

const getAiAssetPage = (pageNo: number, pageSize: number, assetType: string) =>
  request<ListOrPage<VoiceAsset>>({
    url: '/ai/asset/page',
    params: { pageNo, pageSize, assetType },
    custom: NO_LOADING,
  })

export async function loadVoiceAssets() {
  try {
    const data = await unwrap(getAiAssetPage(1, 50, 'voice'))
    return itemsOf<VoiceAsset>(Array.isArray(data) ? data : data?.list).filter(({ audioUrl }) => audioUrl)
  } catch (error) {
    console.warn('[AI Create] 加载声音资产失败', error)
    throw error
  }
}
