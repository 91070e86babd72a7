import type { AfterSale, AfterSaleApplication, AfterSaleLog } from '@/tamsel/api/trade/after-sale'
import type { TradeOrderItem } from '@/tamsel/api/trade/order'
import type { Id } from '@/tamsel/request'
import afterSaleSeeds from '../../data/after-sales.json' with { type: 'json' }
import { type Member, memberNamed, memberState } from '../core/accounts'
import { type Call, defineArea, findById, listOf, pageOf, refuse } from '../core/area'
import { seeded } from '../core/seed'
import { nextId, type World } from '../core/world'
import { serialNumber } from '../pay/ledger'
import { courierOf } from './express'
import { orderLineOf } from './history'
import { LINE_AFTER_SALE, ORDER_STATUS, refundLine, type StoredOrder } from './lifecycle'

const [APPLIED, ACCEPTED, RETURN_SENT, AWAITING_REFUND, REFUNDED] = [10, 20, 30, 40, 50]
const [WITHDRAWN, REFUSED, RETURN_REFUSED] = [61, 62, 63]
const WAY = { REFUND_ONLY: 10, RETURN_AND_REFUND: 20 }

const LOG_TEXTS: Record<number, string> = {
  [APPLIED]: '您提交了售后申请',
  [ACCEPTED]: '商家同意了退货，请寄回商品',
  [RETURN_SENT]: '您已寄回商品',
  [AWAITING_REFUND]: '商家已确认，等待退款',
  [REFUNDED]: '退款已按原支付方式退回',
  [WITHDRAWN]: '您取消了售后申请',
  [REFUSED]: '商家拒绝了售后申请',
  [RETURN_REFUSED]: '商家拒收了退货',
}

interface StoredAfterSale {
  id: Id
  order: StoredOrder
  line: TradeOrderItem
  way: number
  applyReason: string
  applyDescription?: string
  /** The newest first. */
  steps: (AfterSaleLog & { status: number })[]
}

type AfterSaleSeed = Omit<StoredAfterSale, 'order' | 'line' | 'steps'> & {
  memberId: number
  orderItemId: number
  steps: { status: number; time: number }[]
}

const stepTo = (world: World, status: number, createTime = world.now(), note = '') => ({
  id: nextId(world),
  status,
  content: LOG_TEXTS[status] + note,
  createTime,
})

/** The newest first. The seeded orders already show what these did to their lines. */
const afterSalesOf = memberState((world, member): StoredAfterSale[] =>
  seeded<AfterSaleSeed[]>(world, afterSaleSeeds)
    .filter(({ memberId }) => memberId === member.id)
    .map(seed => ({
      ...seed,
      ...orderLineOf(world, member, seed.orderItemId),
      steps: seed.steps.map(({ status, time }) => stepTo(world, status, time)).reverse(),
    })),
)

const statusOf = ({ steps }: StoredAfterSale) => steps[0]?.status ?? APPLIED

function recordOf(afterSale: StoredAfterSale): AfterSale {
  const { id, line, way, applyReason, applyDescription, steps } = afterSale
  const { spuName, picUrl, properties, count, payPrice } = line
  const createTime = steps.at(-1)?.createTime ?? 0
  return {
    ...{ id, way, applyReason, applyDescription, spuName, picUrl, properties, count, createTime },
    no: serialNumber('S', createTime, Number(id)),
    status: statusOf(afterSale),
    refundPrice: payPrice,
    updateTime: steps[0]?.createTime ?? createTime,
  }
}

function advance(world: World, afterSale: StoredAfterSale, status: number, note?: string) {
  const { order, line, steps } = afterSale
  steps.unshift(stepTo(world, status, world.now(), note))
  if (status === REFUNDED) refundLine(world, order, line)
  else line.afterSaleStatus = status < REFUNDED ? LINE_AFTER_SALE.REFUNDING : LINE_AFTER_SALE.NONE
}

const ownAfterSale = ({ world, member }: { world: World; member: Member }, id: unknown) =>
  findById(afterSalesOf(world, member), id) ?? refuse(1011000100, '售后单不存在')

function create({ world, member, body }: Call<AfterSaleApplication>) {
  const { order, line } = orderLineOf(world, member, body.orderItemId)
  const { status } = order.record
  const way = Number(body.way)
  if (!Object.values(WAY).includes(way)) refuse(400, '售后类型不正确')
  if (status === ORDER_STATUS.UNPAID || status === ORDER_STATUS.CLOSED) refuse(1011000102, '当前订单不能申请售后')
  if (line.afterSaleStatus !== LINE_AFTER_SALE.NONE) refuse(1011000105, '该商品已申请售后，请勿重复申请')
  if (way === WAY.RETURN_AND_REFUND && status === ORDER_STATUS.UNDELIVERED) refuse(1011000104, '订单未发货，不能退货')
  if (body.refundPrice !== line.payPrice) refuse(1011000101, '退款金额与实付金额不符')

  const afterSale = { ...body, id: nextId(world), order, line, way, steps: [] }
  afterSalesOf(world, member).unshift(afterSale)
  line.afterSaleId = afterSale.id
  advance(world, afterSale, APPLIED)
  return afterSale.id
}

/** Where the merchant's yes and no lead from the states that wait for the merchant. */
function merchantSteps(afterSale: StoredAfterSale): { yes?: number; no?: number } {
  switch (statusOf(afterSale)) {
    case APPLIED:
      return { yes: afterSale.way === WAY.REFUND_ONLY ? AWAITING_REFUND : ACCEPTED, no: REFUSED }
    case RETURN_SENT:
      return { yes: AWAITING_REFUND, no: RETURN_REFUSED }
    case AWAITING_REFUND:
      return { yes: REFUNDED }
    default:
      return {}
  }
}

export default defineArea({
  operations: {
    'POST /trade/after-sale/create': create,

    'GET /trade/after-sale/get': call => recordOf(ownAfterSale(call, call.query.id)),

    'GET /trade/after-sale-log/list': call => ownAfterSale(call, call.query.afterSaleId).steps,

    'GET /trade/after-sale/page'({ world, member, query }) {
      const statuses = listOf(query.statuses).map(Number)
      const records = afterSalesOf(world, member).map(recordOf)
      return pageOf(statuses.length > 0 ? records.filter(({ status }) => statuses.includes(status)) : records, query)
    },

    'DELETE /trade/after-sale/cancel'(call) {
      const afterSale = ownAfterSale(call, call.query.id)
      if (statusOf(afterSale) > ACCEPTED) refuse(1011000115, '当前状态不能取消售后')
      advance(call.world, afterSale, WITHDRAWN)
      return true
    },

    'PUT /trade/after-sale/delivery'(call: Call<{ id: Id; logisticsId: Id; logisticsNo: string }>) {
      const { id, logisticsId, logisticsNo } = call.body
      const afterSale = ownAfterSale(call, id)
      if (statusOf(afterSale) !== ACCEPTED) refuse(1011000108, '当前状态不能填写退货物流')
      if (!logisticsNo?.trim()) refuse(400, '物流单号不能为空')
      advance(call.world, afterSale, RETURN_SENT, `：${courierOf(logisticsId).name} ${logisticsNo}`)
      return true
    },
  },

  controls: {
    /** The merchant's next step on the after-sale named, else on the newest: accept, take the parcel, refund; or refuse. */
    decideAfterSale(world, { id, memberId, agrees = true }: { id?: Id; memberId?: Id; agrees?: boolean }) {
      const afterSales = afterSalesOf(world, memberNamed(world, memberId))
      const afterSale = id ? findById(afterSales, id) : afterSales[0]
      const next = afterSale && merchantSteps(afterSale)[agrees ? 'yes' : 'no']
      if (!afterSale || !next) throw new Error(`The after-sale ${id ?? 'last applied for'} does not wait for that`)
      advance(world, afterSale, next)
      return recordOf(afterSale)
    },
  },
})
