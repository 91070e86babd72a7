import { NO_LOADING, SILENT } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

/** The ways to reach customer service. */
export interface MemberConfig {
  /** The general customer-service link. */
  kefu?: string
  rechargeKefu?: string
  wechatCustomerService?: string
  qqCustomerService?: string
  wechatCustomerServiceQrUrl?: string
  qqCustomerServiceQrUrl?: string
  businessCooperationQrUrl?: string
}

export const getConfig = () => request<MemberConfig>({ url: '/member/config/get', custom: NO_LOADING })

/** Answers true while this iOS build is under store review. */
export const checkIosReviewMode = (params: { versionName: string; versionCode: number | string }) =>
  request<boolean>({ url: '/member/config/review/ios/check', params, custom: SILENT })
