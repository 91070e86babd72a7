// What follows an order: its parcel, its comments and its after-sale.
import { expectAccessible } from './support/accessible'
import { pickFromGallery } from './support/gallery'
import { cutControls, doubleTextSize } from './support/large-text'
import { button, card, tab } from './support/mall'
import { holdUploads } from './support/requests'
import { expect, test } from './support/test'

const REFUSAL = { answer: { code: 400, msg: '内容含有敏感词', data: null } }

test.beforeEach(({ app }) => app.signIn())

test('goods are sent back and refunded', async ({ app, backend, page }) => {
  await app.open('/pages/order/detail?id=20008')
  await button(app.top, '申请售后').first().click()
  await button(app.top, '提交').click()
  await expect(app.toast).toHaveText('请选择售后类型')
  const amount = (await button(app.top, /退款金额/).textContent())?.match(/￥[\d.]+/)?.[0]

  await app.top.getByRole('radio', { name: '仅退款' }).click()
  await button(app.top, /申请原因/).click()
  await app.top.getByRole('radio', { name: '不想要了' }).click()
  await button(app.top, '确定').click()
  await expect(button(app.top, /申请原因/)).toContainText('不想要了')
  await app.top.getByRole('radio', { name: '退款退货' }).click()
  await expect(button(app.top, /申请原因/)).toContainText('请选择申请原因~')
  await expectAccessible(page)
  await button(app.top, '提交').dblclick()
  await expect(app.toast).toHaveText('申请成功')
  await expect(card(app.top, '红富士苹果')).toContainText(/申请中.*退款退货/)
  expect(await backend.calls('/trade/after-sale/create')).toMatchObject([{ body: { way: '20', applyReason: '' } }])

  await backend.control('decideAfterSale')
  await card(app.top, '红富士苹果').click()
  await button(app.top, '填写退货').click()
  await button(app.top, /物流公司/).click()
  await app.top.getByRole('radio', { name: '四海快递' }).click()
  const parcel = app.top.getByPlaceholder('请填写物流单号')
  await parcel.fill('SH20')
  await parcel.press('Enter')
  await parcel.pressSequentially('417')
  await backend.fail('/trade/after-sale/delivery', { drop: true })
  await button(app.top, '提交').dblclick()
  await expect(app.toast).toHaveText('填写退货成功')
  await button(app.top, /等待商家收货/).click()
  await expect(app.top.getByRole('listitem').first()).toContainText('四海快递 SH20417')
  expect(await backend.calls('/trade/after-sale/delivery')).toHaveLength(1)

  await backend.control('decideAfterSale')
  await backend.control('decideAfterSale')
  await app.go('/pages/order/detail?id=20008')
  await expect(app.top).toContainText(`已退款${amount}`)
  await button(app.top, '退款成功').click()
  await expect(app.top.locator('[aria-current=step]')).toHaveText('完成')
  await expectAccessible(page)
})

test('what has not been shipped is only refunded, and not while a picture is on its way', async ({
  app,
  backend,
  page,
}) => {
  await app.open('/pages/order/detail?id=20009')
  await button(app.top, '申请售后').click()
  await expect(app.top.getByRole('radio')).toHaveText(['仅退款'])
  await app.top.getByRole('radio').click()

  const release = await holdUploads(page)
  for (const name of ['添加图片', /相册/, '苹果', /^完成/])
    await page.getByRole('button', { name, exact: true }).click()
  await button(app.top, '提交').click()
  await expect(app.toast).toHaveText('图片上传中，请稍候')
  release()
  await expect(button(app.top, '添加图片 1/9')).toBeVisible()
  await button(app.top, '提交').click()
  await expect(app.toast).toHaveText('申请成功')
  expect(await backend.calls('/trade/after-sale/create')).toMatchObject([
    { body: { applyPicUrls: [expect.any(String)] } },
  ])
})

test('reasons that could not be read are asked for again', async ({ app, page }) => {
  await page.route('**/trade/config/get*', route => route.abort())
  await app.open('/pages/order/detail?id=20009')
  await button(app.top, '申请售后').click()
  await app.top.getByRole('radio', { name: '仅退款' }).click()
  await button(app.top, /申请原因/).click()
  await expect(app.top.getByRole('dialog')).toContainText('申请原因加载失败')
  await page.unrouteAll()
  await button(app.top.getByRole('dialog'), '关闭').click()
  await button(app.top, /申请原因/).click()
  await expect(app.top.getByRole('radio', { name: '不想要了' })).toBeVisible()
})

test('with text at 200 % the counter keeps clear of the text, and the tile holds its label', async ({ app, page }) => {
  await doubleTextSize(page)
  await app.open('/pages/goods/comment/add?id=20005')
  await app.top.getByRole('textbox').fill('很好'.repeat(30))
  const [text, counter] = [
    await app.top.getByRole('textbox').boundingBox(),
    await app.top.getByText('60/120').boundingBox(),
  ]
  expect(Math.round(Number(counter?.y))).toBeGreaterThanOrEqual(Math.round(Number(text?.y) + Number(text?.height)))
  expect(await cutControls(app.top)).toEqual([])
})

test('a request is withdrawn from the list', async ({ app, backend }) => {
  await app.open('/pages/index/user')
  await button(app.top, /退款\/售后/).click()
  await tab(app.top, '处理中').click()
  await button(card(app.top, '豆腐猫砂'), '取消申请').click()
  await expect(app.dialog).toContainText('确定要取消此申请吗？')
  await button(app.dialog, '确定').click()
  await expect(app.top).toContainText('暂无数据')
  await tab(app.top, '已拒绝').click()
  await expect(card(app.top, '豆腐猫砂')).toContainText('已取消')

  const asked = (await backend.calls('/trade/after-sale/page')).length
  await tab(app.top, '已拒绝').click()
  await expect.poll(() => backend.calls('/trade/after-sale/page')).toHaveLength(asked + 1)
})

test('a comment that is refused keeps its text, and stands under the goods once taken', async ({
  app,
  backend,
  page,
}) => {
  const words = '表带很软，续航也够用。'
  await backend.fail('/trade/order/item-comment/create', REFUSAL)
  await app.open('/pages/order/detail?id=20005')
  await button(app.top, '评价').click()
  await app.top.getByRole('textbox').fill(words)
  await button(app.top, '添加图片').click()
  await pickFromGallery(page, '苹果')
  await expect(button(app.top, '删除图片 1')).toBeVisible()
  await expectAccessible(page)
  await button(app.top, '发布').click()
  await expect(app.toast).toHaveText('内容含有敏感词')
  await expect(app.top.getByRole('textbox')).toHaveValue(words)

  await expect(button(app.top, '发布')).toBeEnabled()
  await button(app.top, '发布').click()
  await button(app.top, /运动智能手表/).click()
  const picUrls = [expect.stringMatching(/^https:/)]
  expect((await backend.calls('/trade/order/item-comment/create')).at(-1)).toMatchObject({ body: { picUrls } })
  await button(app.top, '查看全部').click()
  await tab(app.top, '差评').click()
  await expect(card(app.top, words)).toBeHidden()
  await tab(app.top, '好评').click()
  await expect(card(app.top, words)).toContainText('林知夏')
})

test('the courier’s number dials, or is copied when it cannot', async ({ app, page, phone }) => {
  await phone.script('openUrl', { answer: { ok: true } })
  await app.open('/pages/order/detail?id=20008')
  await button(app.top, '查看物流').click()
  await expect(app.top).toContainText('快递公司：青鸟速运')
  await button(app.top, '13800000066').click()
  await expect.poll(() => phone.calls('openUrl')).toEqual(['tel:13800000066'])
  await expectAccessible(page)

  await phone.script('openUrl', { answer: { ok: false, message: 'no dialler' } })
  await button(app.top, '13800000066').click()
  await expect(app.toast).toHaveText('已复制到剪贴板')
})

test('a parcel’s number that could not be read is offered again beside its tracks', async ({ app, backend }) => {
  await backend.fail('/trade/order/get-detail', { status: 500 })
  await app.open('/pages/order/express/log?id=20008')
  await expect(app.top).toContainText('正在为您派送')
  await button(app.top, '重新加载').click()
  await expect(app.top).toContainText('快递公司：青鸟速运')
})
