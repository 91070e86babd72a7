// The words in which the host, the backend and the app itself say how a video ended.
import { isRecord } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import type { Answer } from '@/tamsel/request/types'
import { countOf, isAdRequestId } from '../ad-placement'
import type { FallbackMode } from './placement'

/** The known codes, each with what the user is told when the host and the backend have no words of their own. */
export const REWARDED_AD_CODES = {
  REWARDED: '',
  REWARD_PENDING: '观看结果仍在确认，请稍后重新进入本页查看',
  CLOSED_NO_REWARD: '',
  NO_REWARD: '',

  UNSUPPORTED_PLATFORM: '当前版本暂不支持该功能，请更新 App',
  PLACEMENT_UNAVAILABLE: '该活动暂不可用',
  INVALID_ARGUMENT: '激励广告参数无效',
  CREATE_ATTEMPT_FAILED: 'CREATE_ATTEMPT失败，请重试',
  INVALID_ATTEMPT: '后端返回的广告任务无效',

  BRIDGE_UNAVAILABLE: '当前版本暂不支持该功能，请更新 App',
  LOAD_FAILED: '',
  PLAY_FAILED: '原生广告调用失败',
  TIMEOUT: '广告加载超时，请稍后重试',
  CANCELLED: '页面已关闭',
  SERVER_CONFIRM_FAILED: '广告结果尚未完成服务端确认',
  INVALID_NATIVE_RESULT: '原生广告返回了未知状态',
  REWARDED_AD_FAILED: '广告暂时无法播放，请稍后重试',
} as const

type RewardedAdCode = keyof typeof REWARDED_AD_CODES

export interface RewardedOutcome {
  ok: boolean
  rewarded: boolean
  /** One of `REWARDED_AD_CODES`, or the backend's own `adStatus` for an attempt that ended without reward. */
  code: string
  message?: string
  adStatus?: string
  rewardStatus?: string
  actualRewardAmount?: number
}

export interface RewardedAdResult extends RewardedOutcome {
  /** Empty when the run ended before it had an attempt. */
  requestId: string
  placementCode?: string
  rewardType?: string
  rewardAmount?: number
  /** Like `terminal`, only there when the backend was asked. */
  serverConfirmed?: boolean
  terminal?: boolean
  fallbackMode?: FallbackMode
  continueWithoutReward?: boolean
}

export const failure = (code: RewardedAdCode, message?: string) => ({
  ok: false,
  rewarded: false,
  code,
  message: message || REWARDED_AD_CODES[code],
})

/** No attempt came about. The message is for the user. */
export class RewardedAdError extends Error {
  override readonly name = 'RewardedAdError'

  constructor(
    readonly code: RewardedAdCode,
    message?: string,
  ) {
    super(message || REWARDED_AD_CODES[code])
  }
}

/** A rejected run as a result like any other. */
export const errorResult = (error: unknown): RewardedAdResult => ({
  ...failure(
    error instanceof RewardedAdError ? error.code : 'REWARDED_AD_FAILED',
    error instanceof Error ? error.message : '',
  ),
  requestId: '',
})

/** A watched video counts even when there is nothing to grant, or nobody to grant it to. */
export const isRewardState = (rewardStatus: string) =>
  ['GRANTED', 'NOT_APPLICABLE', 'SKIPPED_ANONYMOUS'].includes(rewardStatus)

export const grantedAmount = (rewardStatus: string, amount: unknown) =>
  rewardStatus === 'GRANTED' ? countOf(amount) : 0

/** The only test by which a caller may count a reward. */
export const isConfirmedReward = (
  result: Partial<Pick<RewardedAdResult, 'rewarded' | 'serverConfirmed' | 'requestId'>>,
) => result.rewarded === true && result.serverConfirmed === true && isAdRequestId(textOf(result.requestId))

/** The data of a successful answer about an attempt; these operations may write their code as text. */
export const attemptFields = (answer: Answer) =>
  answer && Number(answer.code) === 0 && isRecord(answer.data) ? answer.data : undefined
