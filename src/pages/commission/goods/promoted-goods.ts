import { type GoodsSpu, getSpuPage } from '@/tamsel/api/product/spu'
import { getProductBrokeragePrice } from '@/tamsel/api/trade/brokerage'
import { rowsOf } from '@/tamsel/helper/list'
import { fenToYuan } from '@/tamsel/helper/money'
import { getShareInfo } from '@/tamsel/platform/share'
import { SHARE_PAGE } from '@/tamsel/platform/spm'
import { currentTone, type PageQuery, unwrap } from '@/tamsel/request'
import { absoluteMediaUrl } from '@/tamsel/router/url'

interface CommissionRange {
  brokerageMinPrice?: number | null
  brokerageMaxPrice?: number | null
}

async function withCommission(goods: GoodsSpu): Promise<GoodsSpu & CommissionRange> {
  try {
    const { brokerageMinPrice, brokerageMaxPrice } = await unwrap(getProductBrokeragePrice(goods.id))
    return { ...goods, brokerageMinPrice, brokerageMaxPrice }
  } catch (error) {
    console.error(`获取商品【${goods.name}】的佣金时出错：`, error)
    return goods
  }
}

/** A page of goods, complete with the commissions, so that no row changes after it has appeared. */
export async function readPromotedGoods(page: PageQuery) {
  const alike = currentTone()
  const answer = await unwrap(getSpuPage(page))
  return { list: await alike(() => Promise.all(rowsOf(answer).map(withCommission))), total: answer?.total }
}

export function commissionText({ brokerageMinPrice: min, brokerageMaxPrice: max }: CommissionRange) {
  if (min === undefined || min === null) return '计算中'
  return min === (max ?? min) ? fenToYuan(min) : `${fenToYuan(min)} ~ ${fenToYuan(max)}`
}

export function goodsShareInfo({ id, name: title, picUrl, introduction, price, marketPrice }: GoodsSpu) {
  const image = absoluteMediaUrl(picUrl)
  return getShareInfo(
    { title, image, desc: introduction, params: { page: SHARE_PAGE.GOODS.code, query: id } },
    { type: 'goods', title, image, price: fenToYuan(price), original_price: fenToYuan(marketPrice) },
  )
}
