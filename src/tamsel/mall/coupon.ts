import { fenToYuan } from '@/tamsel/helper/money'

/** The yuan figure as a coupon prints it, without idle zeros: 3000 → "30", 1250 → "12.5". */
export const formatCouponAmount = (fen: number | null | undefined) => fenToYuan(fen ?? 0).replace(/\.?0{1,2}$/, '')

/** The figure between "打" and "折": 85 → "8.5", 80 → "8". */
export const formatDiscountPercent = (discountPercent: number | null | undefined) => String((discountPercent ?? 0) / 10)
