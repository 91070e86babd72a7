/*
 * Defines the filter tabs for group records; the first has no status and so names no filter.
 */
import { COMBINATION_RECORD_STATUS } from '@/tamsel/api/promotion/combination'

export const GROUPON_RECORD_TABS: { name: string; status?: number }[] = [
  { name: '全部' },
  { name: '进行中', status: COMBINATION_RECORD_STATUS.RUNNING },
  { name: '拼团成功', status: COMBINATION_RECORD_STATUS.SUCCEEDED },
  { name: '拼团失败', status: COMBINATION_RECORD_STATUS.FAILED },
]
