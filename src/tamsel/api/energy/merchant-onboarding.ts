import { apiClient, request } from '@/tamsel/request'
import type { Decimal } from '../values'

/** A merchant pledges compute to open a shop. Only customer service can settle an "INCONSISTENT" pledge. */
export interface MerchantPledge {
  status?: 'NOT_PLEDGED' | 'PLEDGED' | 'INCONSISTENT'
  /** The compute to pledge. */
  pledgeAmount?: Decimal
  availableBalance?: Decimal
  pledgedBalance?: Decimal
  canPledge?: boolean
}

/** The terms alone, for a visitor who is not logged in. */
export const getConfig = () => request<MerchantPledge>({ url: '/energy/merchant-onboarding/config', method: 'GET' })

export const getStatus = () => apiClient.get<MerchantPledge>('/energy/merchant-onboarding/status')

export const pledge = () => apiClient.post<MerchantPledge>('/energy/merchant-onboarding/pledge')
