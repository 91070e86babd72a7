// The rewarded videos that earn the host. The backend counts them, and the panel reads the count back.
import { offerStorage } from '@/kit/storage'
import { toast } from '@/tamsel/helper/toast'
import { isAdBridgeAvailable, isAdCode } from '@/tamsel/platform/ad-placement'
import { recoverRewardedAttempts, runRewardedAd } from '@/tamsel/platform/rewarded-ad'
import type { CancellationToken } from '@/tamsel/platform/rewarded-ad/cancellation'
import { errorResult, isConfirmedReward, type RewardedAdResult } from '@/tamsel/platform/rewarded-ad/outcome'
import { prepareRewardedPlacement, type RewardedScene } from '@/tamsel/platform/rewarded-ad/placement'
import type { RewardedAdStateEvent } from '@/tamsel/platform/rewarded-ad/player-state'
import { awaitsCheck, type FacilityCard, hasAllVideos } from './cards'
import type { ConditionCheck } from './condition-check'
import type { Stay, Stays } from './stays'
import { type Facilities, isIos } from './use-facilities'

const BASE_SCENE = {
  sceneCode: 'MY_PAGE',
  pageRoute: '/pages/activity/compute-center',
  moduleAppId: 'main',
  environment: 'PRODUCTION',
}

export function buildFacilityAdScene(code?: string | null): RewardedScene {
  if (!code) return BASE_SCENE
  const facilityTypeCode = code.trim()
  if (!isAdCode(facilityTypeCode)) throw new Error('主机标识无效')
  return { ...BASE_SCENE, extJson: { v: 1, facilityTypeCode } }
}

/** Left behind by versions that reported their videos themselves. */
const dropOldReport = () => offerStorage('mrw_compute_center_pending_video_report', undefined)

const recover = (maxAttempts: number) =>
  recoverRewardedAttempts(BASE_SCENE, { maxAttempts, intervalMs: 1000 }).catch(() => null)

/** Whether a video of an earlier stay has been confirmed meanwhile. */
export async function findEarlierReward() {
  dropOldReport()
  const result = await recover(1)
  return result !== null && isConfirmedReward(result)
}

/** Whoever leaves while the video is being prepared has called it off. Once it plays, the host itself hides the page. */
const untilItPlays = ({ lasts }: Stay): CancellationToken => ({
  isCancelled: () => !lasts(),
  subscribe: () => () => {},
})

async function play(scene: RewardedScene, stay: Stay): Promise<RewardedAdResult> {
  let hasEnded = false
  function onState({ state }: RewardedAdStateEvent) {
    if (hasEnded || (state !== 'verifying' && state !== 'completed')) return
    hasEnded = true
    toast('视频已完成，正在确认观看结果')
  }

  dropOldReport()
  const result = await runRewardedAd(scene, { onState, cancellation: untilItPlays(stay) }).catch(errorResult)
  return (result.code === 'REWARD_PENDING' && (await recover(5))) || result
}

/** `whenBack` resolves once the panel is active and has loaded: a host hides the page while its player is up. */
export function createFacilityVideo(
  facilities: Facilities,
  { check }: ConditionCheck,
  stays: Stays,
  whenBack: () => Promise<Stay>,
) {
  let isAvailable = false

  async function prepare() {
    const placement = await prepareRewardedPlacement(BASE_SCENE).catch(() => undefined)
    isAvailable = placement?.enabled === true
  }

  async function count(card: FacilityCard, result: RewardedAdResult) {
    const stay = await whenBack()
    if (!isConfirmedReward(result)) {
      // The backend has looked at a video that was watched, and has no words for its "no".
      const text = result.terminal ? '本次观看未通过核验，不计入次数' : result.message
      return void (text && toast(text))
    }
    await facilities.refreshFacilityPanel()
    if (!stay.lasts()) return
    if (awaitsCheck(card, facilities.videos)) await check(card)
    else toast('观看完成，成功次数已更新')
  }

  async function watch(card: FacilityCard) {
    const stay = stays.current()
    if (hasAllVideos(facilities.videos)) return void (await check(card))
    if (isIos()) return toast('请使用安卓手机观看激励视频')
    if (!isAdBridgeAvailable() || !isAvailable) return toast('激励视频暂不可用，请稍后重试')
    if (!card.facilityTypeCode) await facilities.loadFacilityHome()
    if (!card.facilityTypeCode) return toast('主机信息正在加载，请稍后重试')

    let scene: RewardedScene
    try {
      scene = buildFacilityAdScene(card.facilityTypeCode)
    } catch (error) {
      return console.warn('[ComputeCenter] no video for this facility', error)
    }
    const result = await play(scene, stay)
    if (result.code !== 'CANCELLED') await count(card, result)
  }

  return { prepare, watch }
}
