// The backend opens an attempt before a video plays; its request id ties host, backend and app together.
import { createAttempt, type RewardedAttemptRequest } from '@/tamsel/api/app/rewarded-ad'
import { isRecord } from '@/tamsel/helper/record'
import { clipText } from '@/tamsel/helper/text'
import { answerOf, messageOf } from '@/tamsel/request'
import { countOf, isAdCode, isAdName } from '../ad-placement'
import { attemptFields, RewardedAdError } from './outcome'
import type { RewardedScene } from './placement'

export interface RewardedAttempt {
  requestId: string
  placementCode: string
  rewardType: string
  rewardAmount: number
}

function cleanExtJson(extJson: object): RewardedAttemptRequest['extJson'] {
  const { v, facilityTypeCode, ...others } = isRecord(extJson) ? extJson : { v: undefined, facilityTypeCode: '' }
  const code = clipText(facilityTypeCode, 64)
  if (v !== 1 || !isAdCode(code) || Object.keys(others).length > 0) throw new RewardedAdError('INVALID_ARGUMENT')
  return { v, facilityTypeCode: code }
}

function buildAttemptRequest(placementCode: string, scene: RewardedScene): RewardedAttemptRequest {
  const sceneCode = clipText(scene.sceneCode, 64)
  const moduleAppId = clipText(scene.moduleAppId, 64)
  if (!isAdCode(placementCode) || !isAdName(sceneCode) || (moduleAppId && !isAdName(moduleAppId)))
    throw new RewardedAdError('INVALID_ARGUMENT')
  return { placementCode, sceneCode, moduleAppId, ...(scene.extJson && { extJson: cleanExtJson(scene.extJson) }) }
}

/** Rejects with a `RewardedAdError`, as when the day's videos are used up. */
export async function openRewardedAttempt(placementCode: string, scene: RewardedScene): Promise<RewardedAttempt> {
  const answer = await answerOf(createAttempt(buildAttemptRequest(placementCode, scene)))
  const fields = attemptFields(answer)
  if (!fields) throw new RewardedAdError('CREATE_ATTEMPT_FAILED', clipText(messageOf(answer, ''), 200))
  const requestId = clipText(fields.requestId, 80)
  if (!requestId || clipText(fields.placementCode, 64) !== placementCode) throw new RewardedAdError('INVALID_ATTEMPT')
  return {
    requestId,
    placementCode,
    rewardType: clipText(fields.rewardType, 32) || 'NONE',
    rewardAmount: countOf(fields.rewardAmount),
  }
}
