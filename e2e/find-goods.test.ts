import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const PAGE = '/product/spu/page'

const cards = (top: Locator) => top.getByRole('article')
const button = (scope: Locator, name: string) => scope.getByRole('button', { name, exact: true })

test('a search leads to the goods, and is remembered until the history is cleared', async ({ app, page, phone }) => {
  await app.open('/pages/index/search')
  await expect(app.top.getByText('暂无搜索记录')).toBeVisible()
  const field = app.top.getByPlaceholder('搜索商品、品牌或店铺')
  await expect(field).toBeFocused()
  await field.fill('  ')
  await expect(button(app.top, '搜索')).toBeDisabled()

  await field.fill(' 降噪耳机 ')
  await field.press('Enter')
  await expect(app.top.getByRole('searchbox')).toHaveValue('降噪耳机')
  await cards(app.top).filter({ hasText: '云感头戴式' }).click()
  await expect(page).toHaveURL(/\/pages\/goods\/index\?id=1001$/)

  await phone.pressBackKey()
  await expect(page).toHaveURL(/\/pages\/goods\/list/)
  await phone.pressBackKey()
  await expect(button(app.top, '降噪耳机')).toBeVisible()
  await expectAccessible(page)

  await button(app.top, '清空').click()
  await button(app.dialog, '取消').click()
  expect(await app.getStorage('searchHistory')).toEqual(['降噪耳机'])
  await button(app.top, '清空').click()
  await button(app.dialog, '确定').click()
  await expect(app.top.getByText('暂无搜索记录')).toBeVisible()
  expect(await app.getStorage('searchHistory')).toBeNull()
})

test('the list grows at its end, in two even columns or in one', async ({ app, page }) => {
  await app.open('/pages/goods/list')
  await expect(cards(app.top)).toHaveCount(6)
  await expectAccessible(page)
  await app.scrollToEnd()
  await expect(cards(app.top)).toHaveCount(12)

  const boxes = await cards(app.top).evaluateAll(all => all.map(card => card.getBoundingClientRect()))
  const [left = 0, right = 0] = new Map(boxes.map(({ left, bottom }) => [left, bottom])).values()
  expect(Math.abs(left - right)).toBeLessThan(Math.max(...boxes.map(({ height }) => height)))

  await button(app.top, '切换为列表').click()
  await expect(cards(app.top).nth(11)).toContainText('去购买')
})

test('only a new order or keyword loads again, always within the store', async ({ app, backend }) => {
  const menu = app.top.getByRole('dialog', { name: '排序方式' })
  const asked = async () => (await backend.calls(PAGE)).map(({ query }) => query)
  const expected: object[] = []
  async function expectLoad(query: object) {
    expected.push({ pageNo: '1', pageSize: '6', storeId: '201', ...query })
    await expect.poll(asked).toEqual(expected)
  }
  async function choose(tab: string, entry: string) {
    await button(app.top, tab).click()
    await button(menu, entry).click()
    await expect(menu).toBeHidden()
  }

  await app.open('/pages/goods/list?storeId=201')
  await expectLoad({})
  await choose('综合推荐', '综合推荐')
  await choose('综合推荐', '价格升序')
  await expectLoad({ sortField: 'price', sortAsc: 'true' })
  await choose('价格升序', '价格升序')
  await button(app.top, '销量').dblclick()
  await expectLoad({ sortField: 'salesCount', sortAsc: 'false' })

  await button(app.top, '价格升序').click()
  await button(app.top, '新品优先').click()
  await expect(menu).toBeHidden()
  const newest = { sortField: 'createTime', sortAsc: 'false' }
  await expectLoad(newest)

  await app.top.getByRole('searchbox').fill('没有这种东西')
  await button(app.top, '搜索').click()
  await expectLoad({ ...newest, keyword: '没有这种东西' })
  await expect(cards(app.top).filter({ hasText: '抽纸' })).toHaveCount(6)
  await expect(app.top.getByText('没有更多了')).toBeVisible()

  await app.top.getByRole('searchbox').clear()
  await button(app.top, '搜索').click()
  await expectLoad(newest)
})
