/*
 * Gets prices for recipients in two steps: a pre-order brings a token and the courier offers, then
 * a coupon quote gives the exact price for the chosen offer and coupon. Results and failures are
 * written onto the shipment itself, so a later round picks up where the last one stopped. A change
 * of courier or coupon repeats the second step alone. Requests run inside `whileBusy`, and
 * shipments that are ordered, or may be, are left as they are.
 */
import {
  type CourierOffer,
  createPreOrder,
  type ExpressCoupon,
  type ExpressQuote,
  quoteCoupon,
} from '@/tamsel/api/express'
import { errorText } from '@/tamsel/helper/error'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, failureOf, isSuccess, Refusal } from '@/tamsel/request'
import { useUserStore } from '@/tamsel/stores/user'
import { toPartyFields } from './payload'
import { couponUsedElsewhere, courierOfferKey, isFixed, type Shipment, shipmentLabel } from './shipment'
import { dropQuote, orderPayloadOf, type ParcelSendingState, whileBusy } from './state'

const QUOTE_FAILED = '获取报价失败，请重试'

/** A quote without a list names its one offer in fields of its own. */
function offersOf(quote: ExpressQuote): CourierOffer[] {
  // An empty list is treated like a missing one. The offer made up below takes its price from
  // `agentDeductedAmount`, so it can be priced like a listed one.
  if (quote.serviceItemList?.length) return quote.serviceItemList
  const { selectedItemCode: itemCode, selectedItemId: itemId, selectedItemVersion: itemVersion, serviceType } = quote
  return [{ itemCode, itemId, itemVersion, estimatePrice: quote.agentDeductedAmount, serviceType }]
}

/**
 * Runs a builder only for what it throws: the message comes back as text, and an empty string
 * means that nothing is missing.
 */
function complaintOf(build: () => unknown) {
  try {
    build()
    return ''
  } catch (error) {
    return errorText(error, QUOTE_FAILED)
  }
}

/** `onQuoted` comes after each round of quotes, also when some of them have failed. */
export function createQuoting(state: ParcelSendingState, onQuoted?: () => void) {
  const user = useUserStore()

  /** Quotes the recipient anew, and keeps a courier and a coupon that they had. */
  async function preOrder(shipment: Shipment) {
    // Works on a copy, so the body carries no old token, offer or coupon, while the shipment keeps
    // its own until the new quote is in.
    const unquoted = { ...shipment, quote: null, selectedService: null, couponId: null }
    const answer = await answerOf(createPreOrder(orderPayloadOf(state, unquoted)))
    if (!isSuccess(answer)) throw failureOf(answer, '获取报价失败')
    const quote = answer.data
    // A successful answer may still hold no usable quote, so the token and the availability are
    // checked separately.
    if (!quote?.preOrderToken || quote.available === false)
      throw new Error(quote?.unavailableReason || '当前地址暂不可寄件')
    const serviceItemList = offersOf(quote)
    const selectable = serviceItemList.filter(offer => offer.selectable !== false)
    const chosenKey = shipment.selectedService && courierOfferKey(shipment.selectedService)
    // The offers are new objects, so the former courier is found by its key and not by identity.
    // If it is gone or can no longer be selected, the first selectable offer takes its place.
    const selectedService = selectable.find(offer => courierOfferKey(offer) === chosenKey) ?? selectable[0]
    if (!selectedService) throw new Error('当前地址暂无可选快递公司')
    // `couponId` is not touched, so the coupon is tried again with the new quote. Clearing
    // `couponQuote` makes `quoteShipment` go on to its second step.
    Object.assign(shipment, { quote: { ...quote, serviceItemList }, selectedService, couponQuote: null })
  }

  /** Also brings the coupons that can be chosen. */
  async function quoteShipmentCoupon(shipment: Shipment) {
    const answer = await answerOf(quoteCoupon(orderPayloadOf(state, shipment)))
    if (!isSuccess(answer) || !answer.data) throw failureOf(answer, '优惠券试算失败，请重试')
    Object.assign(shipment, { couponQuote: answer.data, error: '' })
  }

  /** A session that has ended says nothing of the recipient: the login popup has opened. */
  function noteFailure(shipment: Shipment, error: unknown) {
    if (!user.isLogin) return
    const reason = errorText(error, QUOTE_FAILED)
    // A refusal means that the quote itself was turned down, so it is dropped. After other
    // failures it stays, and the next try can reuse its token.
    if (error instanceof Refusal) dropQuote(state, shipment, reason)
    else shipment.error = reason
  }

  async function quoteShipment(shipment: Shipment) {
    try {
      // Each step is skipped if its result is there. With a token but a failed coupon quote, only
      // the second request is sent again.
      if (!shipment.quote?.preOrderToken) await preOrder(shipment)
      if (!shipment.couponQuote || shipment.error) await quoteShipmentCoupon(shipment)
    } catch (error) {
      noteFailure(shipment, error)
    }
  }

  /** What the user has yet to fill in for this recipient. */
  function gapIn(shipment: Shipment) {
    const complaint = complaintOf(() => orderPayloadOf(state, shipment))
    return complaint && `${shipmentLabel(state.shipments, shipment)}：${complaint}`
  }

  const quoteShipments = () =>
    whileBusy(state, async () => {
      const unordered = state.shipments.filter(shipment => !isFixed(shipment))
      // Every gap is looked for before the first request, so no one is quoted while another
      // recipient is incomplete. The sender is checked by itself first, or its complaint would
      // appear under the first recipient's label.
      const gap = complaintOf(() => toPartyFields(state.sender, 'sender')) || unordered.map(gapIn).find(Boolean)
      if (gap) return toast(gap)
      // `quoteShipment` catches its own errors, so one recipient's failure does not stop the ones
      // after it.
      for (const shipment of unordered) await quoteShipment(shipment)
      if (user.isLogin && state.shipments.some(({ error }) => error))
        toast('部分地址报价失败，请检查对应收件信息后重试')
      onQuoted?.()
    })

  /** The pre-order's token holds for every offer and coupon, so only the coupon quote is repeated. */
  const reprice = (shipment: Shipment, change: Partial<Shipment>, onPriced?: () => void) =>
    whileBusy(state, async () => {
      // Checked inside the busy section, so it sees the shipment as it is when the work starts.
      if (isFixed(shipment)) return
      // With `couponQuote` empty the shipment is not ready to order, so the old price cannot be
      // used while the new one is on its way.
      Object.assign(shipment, change, { couponQuote: null })
      try {
        await quoteShipmentCoupon(shipment)
        onPriced?.()
      } catch (error) {
        noteFailure(shipment, error)
        toast(shipment.error)
      }
    })

  async function selectCourierOffer(shipment: Shipment, offer: CourierOffer) {
    // The coupon is given up with the old courier, and the new coupon quote shows which coupons
    // can be chosen now.
    if (offer.selectable !== false) await reprice(shipment, { selectedService: offer, couponId: null })
  }

  function openCouponSheet(shipment: Shipment) {
    if (state.busy || isFixed(shipment)) return
    // Keeps the id rather than the shipment, so the sheet's recipient is looked up by id.
    Object.assign(state, { activeSheet: 'coupon', couponSheetClientId: shipment.clientId })
  }

  async function chooseShipmentCoupon(shipment: Shipment, coupon: ExpressCoupon | null) {
    // Null stands for no coupon and passes. A coupon that another recipient holds is refused, so
    // it cannot be spent twice.
    if (coupon && (coupon.match === false || couponUsedElsewhere(state.shipments, shipment, coupon.id))) return
    // The sheet closes only once the new price is in. After a failure it stays open for another
    // choice.
    await reprice(shipment, { couponId: coupon?.id ?? null }, () => {
      state.activeSheet = ''
    })
  }

  return { quoteShipments, selectCourierOffer, openCouponSheet, chooseShipmentCoupon }
}
