import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const BOOK = '/pages/user/address/list'
const EDITOR = '/pages/user/address/edit'
const PASTED = '张三 138-0013-8000 北京 朝阳区 望湖路18号'

const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name })
const row = (top: Locator, name: string) => top.getByRole('listitem').filter({ hasText: name })

test.beforeEach(({ app }) => app.signIn())

test('a copied address fills the form, and two taps save it once', async ({ app, backend, context, page }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.open(BOOK)
  await page.evaluate(text => navigator.clipboard.writeText(text), PASTED)
  await button(app.top, '新增收货地址').click()
  await button(app.top, '粘贴识别').click()
  await expect(app.toast).toHaveText('已识别，请核对详细地址')
  await expect(button(app.top, '省市区')).toContainText('北京市 北京市 朝阳区')

  await button(app.top, '保存').evaluate((save: HTMLElement) => {
    save.click()
    save.click()
  })
  await expect(row(app.top, '张三 13800138000')).toContainText('望湖路18号')
  expect((await backend.calls('/member/address/create')).map(({ body }) => body)).toEqual([
    { name: '张三', mobile: '13800138000', areaId: 110105, detailAddress: '望湖路18号', defaultStatus: false },
  ])
})

test('without clipboard and region tree, a dialog takes the text and the region waits', async ({ app, backend }) => {
  async function paste(text: string) {
    await button(app.top, '粘贴识别').click()
    await app.dialog.getByPlaceholder('粘贴「姓名 手机号 地址」').fill(text)
    await button(app.dialog, '确定').click()
  }
  await backend.fail('/system/area/tree', { status: 500, times: 99 })
  await app.open(EDITOR)
  await paste(' ')
  await expect(app.toast).toHaveText('没有读到内容，请先复制收货信息')
  await paste('李四 13900139000')
  await expect(app.toast).toHaveText('没识别出省市区，请核对粘贴内容')
  await expect(app.top.getByLabel('收货人')).toHaveValue('')

  await paste(PASTED)
  await expect(app.toast).toHaveText('已填入，请手动选择省市区')
  await button(app.top, '保存').click()
  await expect(app.top.getByRole('alert')).toHaveText(['请选择您的位置'])
  await button(app.top, '省市区').click()
  await expect(app.toast).toHaveText('地区数据加载失败，请稍后重试')
})

test('an address moves to another region and becomes the default', async ({ app, backend, page }) => {
  const picker = app.top.getByRole('dialog', { name: '选择区域' })
  const chosen = picker.getByRole('option', { selected: true })
  await app.open(BOOK)
  await button(row(app.top, '林先生'), '编辑收货地址').click()
  await expect(app.top.getByLabel('详细地址')).toHaveValue('竹影巷 7 号')
  await app.top.getByLabel('手机号').fill('138')
  await expect(app.top.getByRole('alert')).toHaveText('手机号码格式不正确')
  await expectAccessible(page)
  await app.top.getByLabel('手机号').fill('13900139000')

  await button(app.top, '省市区').click()
  await expect(chosen).toHaveText(['北京市', '北京市', '东城区'])
  await picker.getByRole('option', { name: '河北省' }).click()
  await picker.getByRole('option', { name: '唐山市' }).click()
  await button(picker, '确定地区选择').click()
  await button(app.top, '省市区').click()
  await expect(chosen).toHaveText(['北京市', '北京市', '东城区'])
  await button(picker, '取消地区选择').click()

  await app.top.getByRole('switch', { name: '设为默认地址' }).click()
  await button(app.top, '保存').click()
  await expect(app.toast).toHaveText('更新成功')
  await expect(row(app.top, '默认')).toHaveText(/河北省 唐山市 路南区.*林先生 13900139000/)
  expect(await backend.calls('/system/area/tree')).toHaveLength(1)
})

test('an address that the backend refuses stays in its form, to be saved again', async ({ app, backend }) => {
  await app.open(BOOK)
  await button(row(app.top, '林先生'), '编辑收货地址').click()
  await app.top.getByLabel('手机号').fill('13900139000')
  await backend.fail('/member/address/update', { answer: { code: 500, msg: '系统繁忙' } })
  await button(app.top, '保存').click()
  await expect(app.toast).toHaveText('系统繁忙')
  await button(app.top, '保存').click()
  await expect(row(app.top, '林先生')).toContainText('13900139000')
})

test('a city without districts cannot be confirmed', async ({ app }) => {
  await app.setStorage('areaData', [{ id: 1, name: '海外', children: [{ id: 2, name: '其他' }] }])
  await app.open(EDITOR)
  await button(app.top, '省市区').click()
  await expect(button(app.top, '确定地区选择')).toBeDisabled()
})

test('several addresses come back in list order, without one deleted meanwhile', async ({ app, page }) => {
  await app.open('/workbench/addresses')
  await button(app.top, '添加收件人').click()
  await expect(row(app.top, '林知夏')).toBeVisible()
  await expect(button(app.top, '确定(0)')).toBeDisabled()
  await button(app.top, '选择沈小姐的地址').click()
  await button(app.top, '选择林先生的地址').click()
  await button(app.top, '望湖路').click()
  await expect(button(app.top, '确定(3)')).toBeEnabled()
  await expectAccessible(page)

  await button(row(app.top, '林先生'), '编辑收货地址').click()
  await button(app.top, '删除').click()
  await expect(app.dialog).toContainText('确认删除此收货地址吗？')
  await button(app.dialog, '确定').click()
  await button(app.top, '确定(2)').click()
  await expect(app.top.getByText('收件人：')).toHaveText('收件人：林知夏、沈小姐')
})

for (const platform of ['WechatMiniProgram', 'WechatOfficialAccount']) {
  test(`as ${platform}, an address kept in WeChat is imported`, async ({ app, backend, page, phone }) => {
    await phone.set('platform', platform)
    await app.open(BOOK)
    await button(app.top, '导入微信地址').click()
    await page.getByRole('button', { name: '使用这个地址' }).click()
    await expect(button(app.top, '省市区')).toContainText('浙江省 杭州市 西湖区')
    await button(app.top, '保存').click()

    await expect(row(app.top, '周晓 13800000021')).toContainText('桂语路 90 号')
    expect(await backend.calls('/member/address/create')).toMatchObject([{ body: { areaId: 330106 } }])
  })
}

test('a damaged region tree makes the recognition fail aloud', async ({ app }) => {
  await app.setStorage('areaData', [{ id: 1 }])
  await app.open(EDITOR)
  await button(app.top, '粘贴识别').click()
  await app.dialog.getByRole('textbox').fill(PASTED)
  await button(app.dialog, '确定').click()
  await expect(app.toast).toHaveText('地址识别失败')
})
