/*
 * Compares the two kinds of share, which differ in the page and id of their query but show the
 * same prices.
 */
import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import type { GoodsSpu } from '@/tamsel/api/product/spu'
import { SHARE_PAGE } from '@/tamsel/platform/spm'
import { goodsShareInfo } from '../detail/share'
import { activityShareInfo } from './share'

useStandIn()

test('a share leads to the goods or to their activity, and its poster names the price in yuan', () => {
  // Prices are in fen: 5990 has to read 59.90 on the poster, with both decimals.
  const goods = { id: 1004, name: '跑鞋', picUrl: '', price: 5990, marketPrice: 8900 } as GoodsSpu
  const poster = { price: '59.90', original_price: '89.00' }
  expect(goodsShareInfo(goods)).toMatchObject({ query: 'spm=0.2.1004.1.1', poster })
  const sale = { activity: { id: 7, name: '秒杀' }, goods }
  // The activity's id 7 stands where the goods' 1004 stood.
  expect(activityShareInfo(SHARE_PAGE.SECKILL_GOODS, sale)).toMatchObject({ query: 'spm=0.4.7.1.1', poster })
})
