import { type GoodsSpu, getSpuPage } from '@/tamsel/api/product/spu'
import { getProductBrokeragePrice } from '@/tamsel/api/trade/brokerage'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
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

/**
 * Goods complete with their commissions, so that no row changes after it has appeared. Each commission is a call of its
 * own, and asked for until it has come: a return to a long list asks for none.
 */
export function usePromotedGoods() {
  const commissions = new Map<number, CommissionRange>()

  async function withCommission(goods: GoodsSpu): Promise<GoodsSpu & CommissionRange> {
    try {
      const range = commissions.get(goods.id) ?? (await unwrap(getProductBrokeragePrice(goods.id)))
      commissions.set(goods.id, range)
      return { ...goods, brokerageMinPrice: range.brokerageMinPrice, brokerageMaxPrice: range.brokerageMaxPrice }
    } catch (error) {
      console.error(`获取商品【${goods.name}】的佣金时出错：`, error)
      return goods
    }
  }

  async function readPage(page: PageQuery) {
    const alike = currentTone()
    const answer = await unwrap(getSpuPage(page))
    const list = await alike(() => Promise.all(rowsOf(answer).map(withCommission)))
    return { list, total: answer?.total }
  }

  // Before the list, which is read for the next member.
  onSignOut(() => commissions.clear())
  return usePagedList(readPage, { pageSize: 8, member: true, refusal: 'failed' })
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
