import { renderSVG } from 'uqr'
import type { RightsOrder, RightsOrderRequest } from '@/tamsel/api/rights'
import { type Call, defineArea, findById, pageOf, refuse } from '../core/area'
import { nextId } from '../core/world'
import { close, serialNumber } from '../pay/ledger'
import { isUnderReview } from '../pay/personal-qr'
import { brandAnswer, PRODUCT_TYPE, productAnswer, productNamed, WARRANTY_HOURS } from './catalogue'
import {
  COMPUTE_MAX_RATE,
  followPayment,
  type OrderState,
  openOrder,
  type PrivilegeOrder,
  privilegeOrders,
} from './lifecycle'

const CARD_HOST = 'cards.voltara.example'
const HOUR_MS = 3_600_000
const NOT_CREDITED = '供应商未能为该账号充值'

const STATE_FIELDS: Record<OrderState, Partial<RightsOrder>> = {
  UNPAID: { payStatus: 0, orderStatus: 0 },
  CANCELLED: { payStatus: 2, orderStatus: 40 },
  RECHARGING: { payStatus: 1, orderStatus: 10 },
  DONE: { payStatus: 1, orderStatus: 100 },
  PARTLY_DONE: { payStatus: 1, orderStatus: 90, endMsg: '部分时长已到账，其余将在 24 小时内补发' },
  FAILED: { payStatus: 1, orderStatus: 20, afterSaleStatus: 15, thirdErrorMsg: NOT_CREDITED },
  REFUNDED: { payStatus: 3, orderStatus: 20, afterSaleStatus: 20, refundDesc: `${NOT_CREDITED}，款项已原路退回` },
}

function secretOf({ id, product, state }: PrivilegeOrder) {
  if (state !== 'DONE' || product.type !== PRODUCT_TYPE.CARD) return undefined
  const password = [7919, 104_729, 1_299_709]
    .map(factor => ((id * factor) % 36 ** 4).toString(36).toUpperCase().padStart(4, '0'))
    .join('-')
  if (product.brand.secret === 'text') return password
  if (product.brand.secret === 'picture') return JSON.stringify({ qrCodeUrl: `https://${CARD_HOST}/qr/${password}` })
  return JSON.stringify({ cardNo: `88${product.id}${id}`, cardPassword: password })
}

function paymentFields({ state, payOrder: { payment, successTime } }: PrivilegeOrder): Partial<RightsOrder> {
  if (!payment || !successTime) return {}
  const { channelPrice, computeDeductPrice, taken } = payment
  return {
    channelPrice,
    computeDeductPrice,
    computeAmount: taken.compute,
    thirdCardWarrantyPeriod: successTime + WARRANTY_HOURS * HOUR_MS,
    ...(state === 'REFUNDED' && { channelRefundPrice: channelPrice, refundComputeAmount: taken.compute }),
  }
}

function orderAnswer(order: PrivilegeOrder): RightsOrder {
  const { id, product, payOrder, state, createTime, rechargeAccount } = order
  return {
    id,
    no: serialNumber('Q', createTime, id),
    payOrderId: payOrder.id,
    personalQrReview: isUnderReview(payOrder),
    product: productAnswer(product),
    category: brandAnswer(product.brand),
    number: 1,
    rechargeAccount,
    createTime,
    closeTimeStamp: state === 'UNPAID' ? payOrder.expireTime : undefined,
    orderAmount: product.facePrice,
    paymentAmount: payOrder.price,
    platformDiscountAmount: product.facePrice - payOrder.price,
    thirdCard: secretOf(order),
    ...paymentFields(order),
    ...STATE_FIELDS[state],
  }
}

const ownOrders = ({ world, member }: Call) => privilegeOrders(world).filter(order => order.member === member)

const ownOrder = (call: Call) => findById(ownOrders(call), call.query.id) ?? refuse(1040002000, '权益订单不存在')

type Creation = Call<RightsOrderRequest & { clientRequestNo?: string }>

function create(call: Creation) {
  const { world, member, body } = call
  const { clientRequestNo, rechargeAccount } = body
  if (!clientRequestNo) refuse(400, '请求编号不能为空')
  const earlier = ownOrders(call).find(order => order.clientRequestNo === clientRequestNo)
  if (earlier) return earlier

  const product = productNamed(body.productId)
  if (product.isSoldOut) refuse(1040001001, '商品库存不足')
  if (product.type === PRODUCT_TYPE.DIRECT && !rechargeAccount) refuse(400, '充值账号不能为空')
  const purchase = { member, product, rechargeAccount, clientRequestNo }
  const order = openOrder(world, { ...purchase, id: nextId(world), createTime: world.now() })
  privilegeOrders(world).unshift(order)
  followPayment(world, order)
  return order
}

export default defineArea({
  operations: {
    'GET /rights/order/config': () => ({ computePayEnabled: true, computeComboMaxRate: COMPUTE_MAX_RATE }),

    'POST /rights/order/pre-create'({ body, member: _signedIn }: Call<RightsOrderRequest>) {
      const product = productNamed(body.productId)
      return {
        product: { ...productAnswer(product), ...(product.isSoldOut && { stock: 0 }) },
        category: brandAnswer(product.brand),
      }
    },

    'POST /rights/order/create'(call: Creation) {
      const { id, payOrder } = create(call)
      return { id, payOrderId: payOrder.id }
    },

    'GET /rights/order/get': call => orderAnswer(ownOrder(call)),

    'GET /rights/order/page'(call) {
      const { orderStatus } = call.query
      const isAsked = (order: RightsOrder) => !orderStatus || order.orderStatus === Number(orderStatus)
      return pageOf(ownOrders(call).map(orderAnswer).filter(isAsked), call.query)
    },

    'GET /rights/order/cancel-order'(call) {
      const { state, payOrder } = ownOrder(call)
      if (state !== 'UNPAID' || isUnderReview(payOrder)) refuse(1040002001, '当前订单不能取消')
      close(payOrder)
      return true
    },

    'GET /rights/card-secret/get': call => secretOf(ownOrder(call)) ?? refuse(1040002002, '该订单没有卡密'),
  },

  files: {
    [`GET ${CARD_HOST}/qr/:code`]: ({ params }: Call) =>
      new Response(renderSVG(params.code ?? '', { border: 4 }), { headers: { 'content-type': 'image/svg+xml' } }),
  },
})
