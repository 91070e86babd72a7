/*
 * Answers a signed-in member's requests about benefit orders, from listing them to paying,
 * cancelling, verifying and refunding. Orders come from two lists, those placed in this world and
 * the seeded earlier ones, and both are searched for this member alone. A write first finds the
 * order, then has `demand` check that the action is allowed, and only then passes it to the
 * payment or fulfilment functions, which change the stored object in place. A refusal is thrown,
 * so nothing after it runs. Reads go out through `benefitOrderAnswer`, which leaves the internal
 * fields behind.
 */
import type {
  BenefitComputePayRequest,
  BenefitOrderAction,
  BenefitOrderFilter,
  BenefitOrderVersion,
} from '@/tamsel/api/benefit'
import type { Id } from '@/tamsel/request'
import { type Call, defineArea, pageOf, refuse } from '../core/area'
import { sendCode, startRefund, takeCode } from './fulfilment'
import { earlierOrders } from './history'
import { awaitCash, closeOrder, payInCompute, placedOrders } from './payment'
import { allowedActions, benefitOrderAnswer, change, isBeingRefunded, type StoredBenefitOrder } from './stored-order'

type Change = { orderId: Id; version: number }

/**
 * Compares member objects, not ids. Taking `member` from the call is also what demands the login.
 */
const ownPlaced = ({ world, member }: Call) => placedOrders(world).filter(order => order.member === member)

function ownOrder(call: Call, fits: (order: StoredBenefitOrder) => boolean) {
  // The earlier orders are consulted only when no placed one fits. Another member's order gets the
  // same refusal as one that does not exist.
  const order = ownPlaced(call).find(fits) ?? earlierOrders(call.world, call.member).find(fits)
  return order ?? refuse(1030002000, '权益订单不存在')
}

/**
 * `Number` lets an id from the query string match the numeric id of the stored order.
 */
const withId = (call: Call, id: unknown) => ownOrder(call, order => order.id === Number(id))

/** The order, if it allows this now and the member has seen its present version. */
function demand(order: StoredBenefitOrder, action: BenefitOrderAction, version: number) {
  // Timers raise the version too: if the app read version 3 and a step has since made it 4, the
  // action is refused even where it would still be allowed.
  const isAllowed = order.version === version && allowedActions(order).includes(action)
  return isAllowed ? order : refuse(1030002002, '订单状态已变化，请刷新后重试')
}

const action =
  (name: BenefitOrderAction, perform: (world: Call['world'], order: StoredBenefitOrder) => unknown) =>
  (call: Call<BenefitOrderVersion>) => {
    perform(call.world, demand(withId(call, call.body.id), name, call.body.version))
    return true
  }

/** Only a request that was carried out counts as repeated: after a refusal its number is still free. */
function once(order: StoredBenefitOrder, requestId: string, perform: () => void) {
  // The repeat is caught before `perform`, which holds the `demand` check. The first run has
  // raised the version, so a repeat that got that far would be refused instead of answered with
  // true.
  if (order.accepted.includes(requestId)) return true
  perform()
  order.accepted.push(requestId)
  return true
}

function tabOf(order: StoredBenefitOrder): BenefitOrderFilter | undefined {
  const { payStatus, fulfillmentStatus } = order
  // Goes first because a refunded order keeps `payStatus` PAID and would otherwise land in a
  // fulfilment tab. A rejected refund does not count and leaves the order in its former tab.
  if (isBeingRefunded(order)) return 'REFUND'
  // An order closed without payment belongs to no tab and shows only in the unfiltered list.
  if (payStatus !== 'PAID') return payStatus === 'UNPAID' ? payStatus : undefined
  return fulfillmentStatus === 'SUCCEEDED' || fulfillmentStatus === 'FAILED' ? fulfillmentStatus : 'PROCESSING'
}

export default defineArea({
  operations: {
    'GET /benefit/order/page'(call) {
      const { world, member, query } = call
      const all = [...ownPlaced(call), ...earlierOrders(world, member)]
      // Filtered before paging, so `total` counts the orders of the chosen tab.
      return pageOf(all.filter(order => !query.status || tabOf(order) === query.status).map(benefitOrderAnswer), query)
    },

    'GET /benefit/order/get': call => benefitOrderAnswer(withId(call, call.query.id)),

    'GET /benefit/order/get-by-pay-order': call =>
      benefitOrderAnswer(ownOrder(call, ({ payOrder }) => payOrder?.id === Number(call.query.payOrderId))),

    'POST /benefit/order/pay-compute'(call: Call<BenefitComputePayRequest>) {
      const { id, version, requestId } = call.body
      const order = withId(call, id)
      return once(order, requestId, () => payInCompute(call.world, demand(order, 'PAY_COMPUTE', version)))
    },

    'POST /benefit/order/cancel': action('CANCEL', (world, order) => closeOrder(world, order, 'USER_CANCEL')),
    'POST /benefit/order/resume-payment': action('RESUME_PAYMENT', (world, order) =>
      awaitCash(world, change(order, {})),
    ),
    'POST /benefit/order/ready': action('READY', sendCode),

    'POST /benefit/verification/submit'(call: Call<{ orderId: Id; challengeId: Id; code: string; requestId: string }>) {
      const { orderId, challengeId, code, requestId } = call.body
      const order = withId(call, orderId)
      // The order's own version is passed in, so only the allowed action is checked here;
      // `takeCode` ties the request to the current sending through the challenge id.
      return once(order, requestId, () =>
        takeCode(call.world, demand(order, 'SUBMIT_CODE', order.version), challengeId, code),
      )
    },

    'POST /benefit/verification/resend-request'(call: Call<Change>) {
      const order = demand(withId(call, call.body.orderId), 'REQUEST_RESEND', call.body.version)
      // Refused until 60 s after the last sending. Were there no time to compare, `Number` would
      // give NaN and the comparison would be false.
      if (Number(order.challenge?.resendAvailableAt) > call.world.now()) refuse(1030003003, '请稍后再获取验证码')
      return !!sendCode(call.world, order)
    },

    'POST /benefit/refund/apply'(call: Call<Change & { reason: string }>) {
      const { orderId, version, reason } = call.body
      startRefund(call.world, demand(withId(call, orderId), 'APPLY_REFUND', version), reason)
      return true
    },
  },
})
