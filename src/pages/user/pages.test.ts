import { beforeEach, expect, test, vi } from 'vitest'
import { drawn } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { SELECT_PICK_UP_INFO } from '@/biz/address/pickers'
import PickupStoresPage from './goods_details_store/index.vue'
import FavouritesPage from './goods-collect.vue'
import FootprintsPage from './goods-log.vue'

const backend = useStandIn()
beforeEach(() => backend.signIn())

async function opened(component: object) {
  const page = drawn(component)
  await backend.settled()
  return page
}

test('every favourite that was selected is given up, and no footprint besides', async () => {
  const favourites = await opened(FavouritesPage)
  for (const name of ['编辑', '全选', '取消收藏']) await favourites.tap(name)
  await backend.settled()
  expect(await backend.calls('/product/favorite/delete')).toHaveLength(6)

  const footprints = await opened(FootprintsPage)
  await footprints.tap('编辑')
  await footprints.tap('降噪耳机')
  await footprints.tap('删除足迹')
  await backend.settled()
  const [deletion] = await backend.calls('/product/browse-history/delete')
  expect(deletion?.body).toEqual({ spuIds: [1001] })
})

test('the pickup store that was tapped is the one chosen', async () => {
  const hear = vi.fn()
  SELECT_PICK_UP_INFO.on(hear)
  const page = await opened(PickupStoresPage)
  await page.tap('竹影巷店')
  expect(hear).toHaveBeenCalledWith({
    addressInfo: expect.objectContaining({ name: expect.stringContaining('竹影巷店') }),
  })
})
