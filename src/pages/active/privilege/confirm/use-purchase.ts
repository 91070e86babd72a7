import { computed, reactive } from 'vue'
import { onLoad, usePage, usePageHandover } from '@/kit/pages'
import { offerStorage } from '@/kit/storage'
import { createOrder, getOrder, preCreateOrder, type RightsOrderRequest } from '@/tamsel/api/rights'
import { onSignIn } from '@/tamsel/composables/on-member-change'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { useOnlyOnce } from '@/tamsel/composables/use-only-once'
import { toast } from '@/tamsel/helper/toast'
import { dataOf, type Id, isSuccess, messageOf } from '@/tamsel/request'
import { type Choice, type ConfirmQuery, readChoice } from '../choice'
import { payRightsOrder } from '../navigation'
import { isUnpaid } from '../order'
import { normalizeRightsProduct } from '../product'
import { LATEST_ORDER_KEY } from '../storage'
import { createdIds, newRightsClientRequestNo, offerOf, orderRequestOf } from './offer'

export function usePurchase(query: ConfirmQuery) {
  const page = usePage()
  const choice = reactive(readChoice(query, usePageHandover<Choice>()))
  const offer = computed(() => offerOf(choice))
  /** A link names the product alone: until a preview has come, its price and stock are unknown. */
  const isUnread = computed(() => !!choice.productId && choice.sku.price === undefined)

  /** The order that the open number has made, once an answer has named it. */
  let orderId: Id | undefined

  // The number outlives a success, so that whoever comes back from the cashier pays the same order. Another account
  // needs another order: under the old number the first account would be credited.
  const creation = useOnlyOnce(
    (request: RightsOrderRequest, clientRequestNo: string) => createOrder({ ...request, clientRequestNo }),
    {
      newNumber({ productId }) {
        orderId = undefined
        return newRightsClientRequestNo(productId)
      },
      identify: ({ rechargeAccount = '' }) => rechargeAccount,
      isFinal: () => false,
    },
  )

  /** Once the order is paid or closed, whoever pays again wants another. One that cannot be read may still be unpaid. */
  async function giveUpSettledOrder() {
    const order = orderId && (await dataOf(getOrder({ id: orderId }, { showError: false })))
    if (order && !isUnpaid(order)) creation.renew()
  }

  /** Takes over the backend's present price and stock. Resolves false when it has not told them. */
  const { run: previewRightsOrder, busy: previewing } = useAction(async ({ showError }: { showError: boolean }) => {
    if (!choice.productId) return true
    const preview = await dataOf(preCreateOrder(orderRequestOf(choice), { showLoading: false, showError }))
    if (!preview?.product) return false
    const product = normalizeRightsProduct(preview.product, preview.category ?? choice.sku.category)
    const { id, type, stock } = product
    Object.assign(choice, { productId: id || choice.productId, type, stock, sku: { ...choice.sku, ...product } })
    return true
  })

  const previewSilently = () => previewRightsOrder({ showError: false })

  const { run: submitRightsOrder, busy: submitting } = useAction(async () => {
    if (offer.value.obstacle) return
    // A silent preview that is under way stands in for this one.
    if ((await previewRightsOrder({ showError: true })) === false) return

    await giveUpSettledOrder()
    const answer = await creation.send(orderRequestOf(choice)).catch(() => undefined)
    // Without a session the login popup has opened, and says it all.
    if (answer === undefined) return
    if (!isSuccess(answer)) return toast(messageOf(answer, '下单失败'))

    const order = createdIds(answer.data)
    if (!order.payOrderId) return toast('未获取到支付单')
    orderId = order.id
    if (orderId) offerStorage(LATEST_ORDER_KEY, orderId)
    if (page.isTop) await payRightsOrder(order)
  })

  onLoad(previewSilently)
  onSignOut(() => {
    choice.account = ''
    creation.renew()
  })
  onSignIn(previewSilently)

  return { choice, offer, isUnread, previewing, submitting, previewSilently, submitRightsOrder }
}
