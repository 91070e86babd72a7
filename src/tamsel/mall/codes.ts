const code = <Type extends number>(type: Type, name: string) => Object.freeze({ type, name })

export const COUPON_DISCOUNT_TYPE = Object.freeze({ REDUCE: code(1, '满减'), PERCENT: code(2, '折扣') })

export const COUPON_VALIDITY_TYPE = Object.freeze({
  FIXED_DATE: code(1, '固定日期可用'),
  AFTER_RECEIVE: code(2, '领取之后可用'),
})

export const ACTIVITY_STATUS = Object.freeze({ WAIT_START: '即将开始', STARTED: '进行中', END: '已结束' })

export const PROMOTION_TYPE = Object.freeze({
  NORMAL: code(0, '普通'),
  SECKILL: code(1, '秒杀'),
  BARGAIN: code(2, '砍价'),
  COMBINATION: code(3, '拼团'),
  POINT: code(4, '积分商城'),
})

/** @public */
export const DELIVERY_TYPE = Object.freeze({ EXPRESS: code(1, '快递发货') })

/** What is shown for a code that no table holds, or for none at all. */
export const unknownCodeText = (type: unknown) => (type === null || type === undefined ? '未知' : `未知【${type}】`)
