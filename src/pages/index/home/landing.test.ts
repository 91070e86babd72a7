import { expect, test } from 'vitest'
import type { Query } from '@/kit/pages'
import { readLanding } from './landing'

test.each<[Query, string, string]>([
  [{}, '', ''],
  [{ scene: 'spm%3D7.2.1001', spm: 'older' }, '7.2.1001', ''],
  [{ page: '%2Fpages%2Fcoupon%2Flist' }, '', '/pages/coupon/list'],
  [{ scene: 'spm=%E0%A4%A', page: '/pages/coupon/list' }, '', '/pages/coupon/list'],
  [{ spm: '7.1', page: '/pages/%' }, '7.1', ''],
])('%j asks for the share code %j and the page %j', (query, spm, page) => {
  expect(readLanding(query)).toEqual({ spm, page })
})
