// The twelve orders that member 10001 has from before.
import { memberState } from '../core/accounts'
import { PICTURE_HOST } from '../core/hosts'
import type { World } from '../core/world'
import { sendSeededProof } from '../pay/replay'
import { paymentOptionsOf, productWithId, purchaseOf } from './catalogue'
import { finish } from './fulfilment'
import { awaitCash, closeOrder, newOrder } from './payment'
import { change, type StoredBenefitOrder } from './stored-order'

/**
 * Takes an order fresh from `newOrder` and moves it on in place; what it returns is ignored.
 */
type Fate = (order: StoredBenefitOrder, world: World) => unknown

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

const paid =
  (state: Partial<StoredBenefitOrder> = {}): Fate =>
  order => {
    const computeStatus = Number(order.option.computeAmount) ? 'SETTLED' : 'NONE'
    // `state` is spread last, so a row can replace the derived `computeStatus`, as the refunded
    // order does with REFUNDED.
    change(order, { payStatus: 'PAID', computeStatus, ...state }, ['支付成功', order.createTime + MINUTE])
    // Without a given fulfilment status the order goes through the real `finish`, dated three
    // minutes after its creation; a given status would be overwritten by it.
    if (!state.fulfillmentStatus) finish(order, order.createTime + 3 * MINUTE)
  }

const closed =
  (reason: string): Fate =>
  (order, world) =>
    closeOrder(world, order, reason, order.createTime + 30 * MINUTE)

/**
 * `awaitCash` has to run first, since the proof is sent for the pay order that it returns.
 */
const underReview: Fate = (order, world) =>
  sendSeededProof(
    awaitCash(world, order),
    `https://${PICTURE_HOST}/films/payment-proof.webp`,
    order.createTime + MINUTE,
  )

/**
 * The rows run from newest to oldest, because the list is shown in this order without sorting.
 */
const HISTORY: [productId: number, age: number, Fate, phone?: string][] = [
  [15, 5 * MINUTE, (order, world) => awaitCash(world, order)],
  [13, 12 * MINUTE, () => {}],
  [19, 20 * MINUTE, underReview],
  [3, 90 * MINUTE, paid({ fulfillmentStatus: 'WAITING_USER' })],
  [4, DAY, paid({ fulfillmentStatus: 'REVIEW_REQUIRED' })],
  [2, 3 * DAY, paid()],
  [18, 6 * DAY, paid(), '13700004444'],
  [8, 9 * DAY, paid({ fulfillmentStatus: 'SUSPENDED', refundStatus: 'PROCESSING' })],
  [7, 14 * DAY, paid()],
  [12, 21 * DAY, closed('TIMEOUT')],
  [6, 30 * DAY, paid({ fulfillmentStatus: 'CLOSED', refundStatus: 'SUCCEEDED', computeStatus: 'REFUNDED' })],
  [17, 44 * DAY, closed('USER_CANCEL')],
]

/**
 * Built once per member, on the first reading, but dated from the world's creation, so a late
 * first reading does not shift the ages.
 */
export const earlierOrders = memberState((world, member) =>
  (member.id === 10001 ? HISTORY : []).flatMap(([productId, age, fate, phone = member.user.mobile], index) => {
    const product = productWithId(productId)
    const [sku] = product.skus
    const [option] = sku ? paymentOptionsOf(sku) : []
    if (!sku || !option) return []
    const terms = { ...purchaseOf(product, sku, { phone }), member, option, couponPrice: 0 }
    // Ids fall with age: index 0 gets 61012 and index 11 gets 61001. A row skipped above leaves
    // its number unused.
    const order = newOrder(terms, 61012 - index, world.createdAt - age)
    fate(order, world)
    return order
  }),
)
