/*
 * Serves one fixed set of trade settings, and exports it for other code to apply the same values.
 */
import type { TradeConfig } from '@/tamsel/api/trade/config'
import { defineArea } from '../core/area'

/**
 * Required makes the compiler reject a setting left out here, even where the app's type has it
 * optional.
 */
export const TRADE_CONFIG: Required<TradeConfig> = {
  afterSaleRefundReasons: ['不想要了', '拍错了或多拍了', '地址或电话填错了', '迟迟没有发货', '与商家协商一致'],
  afterSaleReturnReasons: [
    '七天无理由退货',
    '尺寸或颜色不合适',
    '与商品描述不符',
    '质量问题',
    '收到时已破损',
    '商家发错货',
  ],
  brokerageWithdrawMinPrice: 1000,
  brokerageFrozenDays: 7,
  brokerageWithdrawTypes: [1, 2, 3, 4, 5, 6],
}

export default defineArea({ operations: { 'GET /trade/config/get': () => TRADE_CONFIG } })
