import { benefitComputePayRequest, newBenefitRequestId } from '@/biz/benefit/payment'
import { type BenefitOrder, payCompute } from '@/tamsel/api/benefit'
import { useOnlyOnce } from '@/tamsel/composables/use-only-once'

async function pay(order: BenefitOrder, requestId: string) {
  const request = benefitComputePayRequest(order, true, requestId)
  if (request) await payCompute(request)
}

/** Pays a benefit order in compute, if it awaits that. Every try carries one number, whatever the order's version. */
export const useComputePayment = () =>
  useOnlyOnce(pay, { newNumber: newBenefitRequestId, identify: order => order.id, isFinal: () => false }).send
