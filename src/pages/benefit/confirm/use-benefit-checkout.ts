/*
 * Loads the product with the chosen SKU, holds the form and the agreement, and sends both as one
 * checkout before it leaves for the cashier. Each send carries a request number, which is renewed
 * when the form changes or the member signs out. A failed load is tried again when the page is
 * shown.
 */
import { computed, reactive, ref, watch } from 'vue'
import { newBenefitRequestId } from '@/biz/benefit/payment'
import { normalizeBenefitPrice } from '@/biz/benefit/price'
import { inStockBenefitSkus } from '@/biz/benefit/product'
import { onShow } from '@/kit/pages'
import { type BenefitProduct, createCheckout, product as getProduct } from '@/tamsel/api/benefit'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { useExit } from '@/tamsel/composables/use-exit'
import { useLoad } from '@/tamsel/composables/use-load'
import { useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { sameId } from '@/tamsel/helper/id'
import { toast } from '@/tamsel/helper/toast'
import { CASHIER_PAGE } from '@/tamsel/platform/pay/routes'
import { toastBenefitError, useBenefitLogin } from '../benefit-pages'
import { benefitFormValues, type FormValues, validateBenefitForm } from './form'

/** Turns a chosen SKU and the filled-in form into a checkout. The order is made later, by the cashier. */
export function useBenefitCheckout(
  { id = '', skuId = '' }: { id?: string; skuId?: string },
  onFault?: (key: string) => void,
) {
  const login = useBenefitLogin()
  const { leave, isLeaving } = useExit()
  const chosen = useLoad(readChoice, {
    on: 'load',
    member: true,
    onVisitor: login.ensureLogin,
    refusal: 'failed',
  })
  const values = reactive<FormValues>({})
  const isAgreed = ref(false)
  const checkout = useOnlyOnce(create, { newNumber: newBenefitRequestId, identify: () => id, isFinal: () => false })

  const fields = computed(() => chosen.data?.product.formFields ?? [])
  // The agreement alone is not enough: a price that does not normalize to a valid one blocks the
  // submit too.
  const maySubmit = computed(() => isAgreed.value && normalizeBenefitPrice(chosen.data?.sku).valid)

  async function readChoice() {
    const product = id ? await getProduct(id) : undefined
    // The SKU must still be offered and in stock. Otherwise the load fails, and there is nothing
    // to submit.
    const sku = inStockBenefitSkus(product).find(offered => sameId(offered.id, skuId))
    if (!product || !sku) throw new Error('所选套餐已变化，请返回重新选择')
    return { product, sku }
  }

  async function create({ version, formFields }: BenefitProduct, requestId: string) {
    const formValues = benefitFormValues(formFields ?? [], values)
    const checkoutId = (await createCheckout({ productId: id, skuId, version, formValues, requestId }))?.checkoutId
    // An answer without an id counts as a failure, since the cashier is opened by that id.
    if (!checkoutId) throw new Error('结算信息未保存成功，请重试')
    leave({ path: CASHIER_PAGE, params: { orderType: 'benefit', checkoutId } })
  }

  const { run: submitBenefitCheckout, busy } = useAction(async () => {
    // After a checkout is made the page may still be there for a moment, and a further tap must
    // not send another.
    if (!chosen.data || !maySubmit.value || isLeaving.value) return
    const fault = validateBenefitForm(fields.value, values)
    if (!fault) return checkout.send(chosen.data.product).catch(toastBenefitError)
    toast(fault.text)
    // Only the first fault is told, and its key lets the caller point to the field.
    onFault?.(fault.key)
  })

  // The backend answers a known number with the checkout it made then, for the account that was given then.
  watch(values, checkout.renew, { flush: 'sync' })
  onSignOut(() => {
    for (const key of Object.keys(values)) values[key] = ''
    isAgreed.value = false
    // Called by itself because the watcher sees only changed values, and there may be none to
    // blank.
    checkout.renew()
  })
  onShow(() => chosen.status === 'failed' && chosen.reload())

  return { login, chosen, fields, values, isAgreed, maySubmit, busy, submitBenefitCheckout }
}
