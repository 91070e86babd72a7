/*
 * Takes a top-up from precheck to a placed order and serves the member's view of it. `precheck`
 * validates the account and hands out a token bound to that request; `create` spends the token,
 * places the order and puts it at the front of the member's list. From then on the lifecycle's
 * callbacks change the order's status, and the handlers here read it through the answer functions.
 * Creating and deleting change the array from `ordersOf` in place, so the other modules see the
 * same orders.
 */
import { randomUUID } from 'node:crypto'
import type { NewRechargeOrder, RechargePhoneRecord, RechargePrecheck } from '@/tamsel/api/recharge'
import { memberState } from '../core/accounts'
import { type Call, defineArea, pageOf, refuse } from '../core/area'
import { nextId } from '../core/world'
import { savedAccountsOf } from './account'
import { maskedAnswer, orderAnswer } from './answer'
import { type OrderName, orderNamed, ordersOf, ownOrder } from './history'
import { end, type OrderTerms, placeOrder, refundWhenDue, STATUS } from './lifecycle'
import { ORDER_TYPE, type Product, productOnSale } from './product'

/** Each unspent token, with what it was given for. */
const tokensOf = memberState(() => new Map<string, string>())

/**
 * Binds a token to three values. `precheck` stores this text and `create` builds it again from its
 * own body, so a change in any of the three makes the token useless.
 */
const subjectOf = ({ clientRequestNo, productId, rechargeAccount }: RechargePrecheck) =>
  [clientRequestNo, productId, rechargeAccount].join('|')

function precheck({ world, member, body }: Call<RechargePrecheck>) {
  const isPhone = productOnSale(body.productId).type === ORDER_TYPE.PHONE
  if (!body.clientRequestNo) refuse(400, '请求号不能为空')
  if (isPhone && !/^1[3-9]\d{9}$/.test(body.rechargeAccount)) refuse(1020002001, '手机号码格式不正确')
  // Phone numbers have passed a stricter test by now, so this one decides for electricity
  // accounts: 1 to 30 digits.
  if (!/^\d{1,30}$/.test(body.rechargeAccount)) refuse(1020002001, '缴费户号格式不正确')
  const token = randomUUID()
  tokensOf(world, member).set(token, subjectOf(body))
  return token
}

function carrierOf(phone: string) {
  // 1380… matches neither pattern and falls through to 中国移动, as does any other prefix not listed.
  if (/^1(3[0-2]|5[56]|8[56])/.test(phone)) return '中国联通'
  return /^1(33|53|77|8[019]|99)/.test(phone) ? '中国电信' : '中国移动'
}

function detailsOf(product: Product, order: NewRechargeOrder): OrderTerms['details'] {
  const { rechargeAccount, province, city, area, cardType, accountType, identityLast } = order
  if (product.type === ORDER_TYPE.PHONE)
    return { rechargeAccount, basicCarrier: carrierOf(rechargeAccount), province: '浙江省', city: '杭州市' }
  // An electricity product is tied to one supplier, so the card type sent must equal the product's
  // `carrier`.
  if (cardType !== product.carrier) refuse(1020002002, '缴费单位与套餐不符')
  return { rechargeAccount, province, city, area, cardType, accountType, identityLast }
}

function create({ world, member, body }: Call<NewRechargeOrder>) {
  const { clientRequestNo, preOrderToken } = body
  const orders = ordersOf(world, member)
  // A repeated request gets its first order back. This has to come before the token check, because
  // the first call has already spent the token and the repeat would be refused. Without a request
  // number the search is skipped.
  const known = clientRequestNo && orders.find(order => order.clientRequestNo === clientRequestNo)
  if (known) return known

  const tokens = tokensOf(world, member)
  // An unknown or spent token gives `undefined`, which equals no subject, so it is refused in the
  // same way as a mismatch.
  if (tokens.get(preOrderToken) !== subjectOf(body)) refuse(1020002003, '下单凭证已失效，请重新提交')
  const product = productOnSale(body.productId)
  const details = detailsOf(product, body)
  // The token is spent only after the product and details have passed, so a refusal there leaves
  // it valid for another try.
  tokens.delete(preOrderToken)
  const terms = { id: nextId(world), member, product, details, clientRequestNo, createTime: world.now() }
  const order = placeOrder(world, terms)
  // Adding at the front keeps the newest first, which `orderNamed` and the lists rely on.
  orders.unshift(order)
  return order
}

function list({ world, member, query }: Call) {
  const { orderType, orderStatus, keyword = '' } = query
  // The keyword is matched before masking, so 0013 finds 13800138000 although the list shows
  // 138****8000. The status is filtered last, on the answer, because an order with a pending proof
  // is stored as 0 but shown as 130.
  const orders = ordersOf(world, member)
    .filter(({ product }) => product.type === Number(orderType))
    .filter(({ id, details }) => String(id).includes(keyword) || details.rechargeAccount.includes(keyword))
    .map(order => maskedAnswer(world, order))
    .filter(order => !orderStatus || order.orderStatus === Number(orderStatus))
  return pageOf(orders, query)
}

/** The numbers that the member has paid for, the latest first. */
function phoneRecords({ world, member, query }: Call) {
  // A map keeps the position of a key's first insertion. As orders come newest first, each number
  // stands where its latest paid order puts it, and later rounds only raise its count.
  const records = new Map<string, RechargePhoneRecord>()
  for (const { product, payOrder, details } of ordersOf(world, member)) {
    if (product.type !== ORDER_TYPE.PHONE || !payOrder.successTime) continue
    const { rechargeAccount, province, city } = details
    const remark = savedAccountsOf(world, member).find(({ account }) => account === rechargeAccount)?.remark
    const rechargeNum = (records.get(rechargeAccount)?.rechargeNum ?? 0) + 1
    records.set(rechargeAccount, { rechargeAccount, remark, province, city, rechargeNum })
  }
  return pageOf([...records.values()], query)
}

export default defineArea({
  operations: {
    'POST /recharge/order/precheck': precheck,

    'POST /recharge/order/create'(call: Call<NewRechargeOrder>) {
      const { id, payOrder } = create(call)
      return { orderId: id, payOrderId: payOrder.id }
    },

    'GET /recharge/order/get'(call) {
      const { price } = ownOrder(call, call.query.id).payOrder
      return { basePayAmountCent: price, couponDiscountCent: 0, payAmountCent: price }
    },

    'GET /recharge/order/account': call => ownOrder(call, call.query.id).details.rechargeAccount,

    'POST /recharge/order/delete'(call) {
      const order = ownOrder(call, call.query.id)
      // The visible status decides, so a closed order with a proof still in review shows as in
      // manual check and cannot be deleted.
      if (orderAnswer(call.world, order).orderStatus !== STATUS.CLOSED) refuse(1020002004, '只能删除已过期的订单')
      const orders = ordersOf(call.world, call.member)
      orders.splice(orders.indexOf(order), 1)
      return true
    },

    'GET /recharge/user-order/list': list,
    'GET /recharge/user-order/get-order-info': call => orderAnswer(call.world, ownOrder(call, call.query.orderNo)),
    'GET /recharge/user-phone-record/list': phoneRecords,
  },

  controls: {
    /** Ends a top-up that is under way in this `orderStatus`; `successPrice` is what a partly credited one got. */
    endRechargeOrder(world, input: OrderName & { orderStatus: number; successPrice?: number }) {
      // An order being cancelled also counts as under way, so this control can settle one that the
      // ending digit 9 left in that state.
      const isUnderWay = (status: number) => status === STATUS.RECHARGING || status === STATUS.CANCELLING
      const order = orderNamed(world, input, ({ orderStatus }) => isUnderWay(orderStatus))
      // Leaving the recharging state also disarms a delivery still scheduled, since `deliver` then
      // returns at once. This must precede `refundWhenDue`, which counts its 72 hours from the
      // `thirdTime` set here.
      end(order, input.orderStatus, world.now(), input.successPrice)
      refundWhenDue(world, order)
      return orderAnswer(world, order)
    },
  },
})
