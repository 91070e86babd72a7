import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import type { Locator } from '@playwright/test'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
import { expectAccessible } from './support/accessible'
import type { appDriver } from './support/app'
import { expect, test } from './support/test'

const GOODS_PAGE = '/pages/goods/index?id=1004'
const GOODS_NAME = '轻弹缓震跑鞋 透气网面男女同款'
const OPEN_SHEET = 'action:showShareModal'
const CODE_REQUEST = '/member/social-user/wxa-qrcode'
const linkWith = (spm: string) => `https://h5.voltara.example?spm=${spm}`

const tap = (top: Locator, name: string) => top.getByRole('button', { name, exact: true }).click()
const posterIn = (top: Locator) => top.getByRole('img', { name: '分享海报' })

async function openSheetOnGoods(app: ReturnType<typeof appDriver>) {
  await app.open(GOODS_PAGE)
  await tap(app.top, '分享')
}

/** On the workbench page. */
async function makePoster(top: Locator, sample: string) {
  await tap(top, sample)
  await tap(top, '生成海报')
}

/** The QR codes in a picture as it stands on the screen, where it is at its smallest. */
async function scan(picture: Locator) {
  const codes = await readBarcodes(await picture.screenshot(), { formats: ['QRCode'] })
  return codes.map(code => code.text)
}

test.use({ deviceScaleFactor: 2, permissions: ['clipboard-read', 'clipboard-write'] })

test.beforeAll(async () => {
  const decoder = await readFile(createRequire(import.meta.url).resolve('zxing-wasm/reader/zxing_reader.wasm'))
  prepareZXingModule({ overrides: { wasmBinary: new Uint8Array(decoder).buffer } })
})

test('a copied link leads a friend with a fresh install to the goods, and names the sharer', async ({ page, app }) => {
  await app.signIn()
  await openSheetOnGoods(app)
  await expect(app.top.getByRole('dialog', { name: '分享' }).getByRole('button')).toContainText([
    '微信好友',
    '生成海报',
    '复制链接',
    '取消',
  ])
  await expectAccessible(page)
  await tap(app.top, '复制链接')
  await expect(app.toast).toHaveText('复制成功')
  await expect(app.top.getByRole('dialog')).toHaveCount(0)
  const link = await page.evaluate(() => navigator.clipboard.readText())
  expect(link).toBe(linkWith('10001.2.1004.4.1'))

  await page.evaluate(() => localStorage.clear())
  await app.open(`/${new URL(link).search}`)
  await expect(page).toHaveURL(GOODS_PAGE)
  await expect(app.top.getByRole('heading', { name: GOODS_NAME })).toBeVisible()
  expect(await app.getStorage('shareId')).toBe('10001')

  // A phone that is short of memory reloads a page by itself.
  await app.reload()
  await expect(app.top.getByRole('heading', { name: GOODS_NAME })).toBeVisible()
  await tap(app.top, '返回')
  await expect(app.top.getByRole('button', { name: '搜索商品' })).toBeVisible()
  await expect(page).toHaveURL('/pages/index/index')
})

test('a poster stays while the album refuses it, and closes once it is saved', async ({ page, app, phone }) => {
  await phone.set('permissions', { albumAuthorized: 'denied' })
  await app.signIn()
  await openSheetOnGoods(app)
  await tap(app.top, '生成海报')
  expect(await scan(posterIn(app.top))).toEqual([linkWith('10001.2.1004.4.1')])
  await expectAccessible(page)

  await tap(app.top, '保存图片')
  await expect(app.dialog).toContainText('无法保存到相册')
  await tap(app.dialog, '取消')
  await expect(posterIn(app.top)).toBeVisible()

  await phone.set('permissions', { albumAuthorized: 'authorized' })
  await tap(app.top, '保存图片')
  await expect(app.toast).toHaveText('保存成功')
  await expect(posterIn(app.top)).toBeHidden()
  expect(await phone.get('album')).toMatchObject([{ type: 'image/png' }])
})

test('without WeChat its button copies the link', async ({ app, phone }) => {
  await phone.set('installedApps', [])
  await openSheetOnGoods(app)
  await tap(app.top, '微信好友')
  await expect(app.toast).toHaveText('链接已复制，请粘贴给微信好友')
})

test('a visitor can send goods to WeChat, but signs in for a poster', async ({ page, app, backend }) => {
  await openSheetOnGoods(app)
  await tap(app.top, '微信好友')
  const wechat = page.getByRole('dialog', { name: '发送给微信好友' })
  await expect(wechat).toContainText(`${linkWith('0.2.1004.4.1')}${GOODS_NAME}脚感像踩在晒过的被子上`)
  await tap(wechat, '不发送')

  await tap(app.top, '分享')
  await tap(app.top, '生成海报')
  await expect(app.top.getByRole('dialog', { name: '短信登录' })).toBeVisible()
  expect(await backend.calls(CODE_REQUEST)).toEqual([])
})

test('a page with nothing of its own shares the app', async ({ page, app }) => {
  await app.open('/workbench/share')
  await app.go(OPEN_SHEET)
  await tap(app.top, '复制链接')
  await expect(app.toast).toHaveText('复制成功')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(linkWith('0.1.0.4.1'))
})

test.describe('on a wide phone', () => {
  test.use({ viewport: { width: 480, height: 960 } })
  test.beforeEach(async ({ app }) => {
    await app.signIn()
    await app.open('/workbench/share')
  })

  test('every kind of poster carries its own link', async ({ app }) => {
    expect(await scan(app.top.getByRole('img', { name: '核销码' }))).toEqual(['20481024'])
    for (const [kind, pageCode] of Object.entries({ 邀请: 1, 积分: 6, 拼团: 5 })) {
      await makePoster(app.top, kind)
      expect(await scan(posterIn(app.top))).toEqual([linkWith(`10001.${pageCode}.1004.4.1`)])
      await tap(app.top, '取消')
    }
  })

  test('a poster needs its goods picture, but no background, avatar or mini-program code', async ({
    page,
    app,
    backend,
  }) => {
    await page.route('**/runner-1.webp', route => route.fulfill({ status: 404 }), { times: 2 })
    await makePoster(app.top, '拼团')
    await expect(app.toast).toHaveText('海报生成失败，请稍后重试')
    await expect(app.top.getByRole('dialog')).toHaveCount(0)

    await page.route(/poster-bg|avatars/, route => route.abort())
    await backend.fail(CODE_REQUEST, { answer: { code: 500, msg: '小程序码生成失败' } })
    await makePoster(app.top, '拼团')
    expect(await scan(posterIn(app.top))).toEqual([linkWith('10001.5.1004.4.1')])
  })

  test('a poster is made although its picture fails at first, and the face for numbers for good', async ({
    page,
    app,
  }) => {
    await page.route('**/*.woff2', route => route.abort())
    await app.open('/workbench/share')
    await page.route('**/runner-1.webp', route => route.abort(), { times: 1 })
    await makePoster(app.top, '拼团')
    await expect(posterIn(app.top)).toBeVisible()
  })

  test('no poster is made once the session has ended', async ({ app, backend }) => {
    await tap(app.top, '商品')
    await backend.expireTokens(true)
    await tap(app.top, '生成海报')
    await expect(app.top.getByRole('dialog', { name: '短信登录' })).toBeVisible()
    await expect(app.top.getByRole('dialog', { name: '分享海报' })).toBeHidden()
  })
})
