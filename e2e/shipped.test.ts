// The files that ship, as an operator runs them: other origins, the documented headers, and no simulated phone.
import { readFile } from 'node:fs/promises'
import { appDriver } from './support/app'
import { signInByPassword } from './support/login-page'
import { button, payFromWallet, skuPicker } from './support/mall'
import { buildInto, DOMAIN, startOperator } from './support/operator'
import { scan } from './support/scan'
import { expect, test } from './support/test'

test('a member signs in, buys, makes a poster, chats with a picture and gets a streamed reply', async ({
  backend,
  baseURL,
  extraHTTPHeaders,
  launchOptions,
  playwright,
}, info) => {
  test.setTimeout(240_000)
  const folder = info.outputPath('dist')
  const warnings = await buildInto(folder)
  expect(warnings).toContain('VITE_ICP_NUMBER')
  expect(warnings).not.toContain('VITE_API_HOST')

  const operator = await startOperator({
    folder,
    standIn: new URL(baseURL ?? ''),
    world: extraHTTPHeaders?.['x-world'] ?? '',
  })
  const args = ['--no-proxy-server', `--host-resolver-rules=MAP *.${DOMAIN} 127.0.0.1:${operator.port}`]
  const browser = await playwright.chromium.launch({ ...launchOptions, args })
  const page = await browser.newPage({
    baseURL: `https://h5.${DOMAIN}`,
    extraHTTPHeaders: {},
    ignoreHTTPSErrors: true,
  })
  page.setDefaultTimeout(15_000)
  const app = appDriver(page, backend)
  const refused: string[] = []
  page.on('console', entry => entry.text().includes('CORS') && refused.push(entry.text()))

  await test.step('signs in', async () => {
    await backend.control('readAllNotices')
    await page.goto('/pages/index/login')
    await page.getByRole('button', { name: '同意并继续' }).click()
    await signInByPassword(app.top)
    await expect(page).not.toHaveURL(/login/)
    expect(await page.evaluate(() => 'simulatedPhone' in window)).toBe(false)
  })

  await test.step('makes a poster from pictures of another origin', async () => {
    await app.open('/pages/goods/index?id=1001')
    await button(app.top, '分享').click()
    await button(app.top, '生成海报').click()
    await expect(app.top.getByRole('img', { name: '分享海报' })).toBeVisible()
  })

  await test.step('and whoever scans it lands on the goods', async () => {
    await app.open(await scan(app.top.getByRole('img', { name: '分享海报' })))
    await expect(page).toHaveURL(`https://h5.${DOMAIN}/pages/goods/index?id=1001`)
    await expect(button(app.top, '立即购买')).toBeVisible()
  })

  await test.step('buys', async () => {
    await app.open('/pages/goods/index?id=1001')
    await button(app.top, '立即购买').click()
    await button(skuPicker(app.top), '立即购买').click()
    await expect(app.top.getByText('合计：')).toContainText('459.00')
    await button(app.top, '提交订单').click()
    await payFromWallet(app)
  })

  await test.step('chats over the socket, with an uploaded picture', async () => {
    await app.open('/pages/chat/index')
    await expect(app.top.getByRole('heading', { name: '连接客服成功' })).toBeVisible()
    await app.top.getByRole('textbox').fill('在吗')
    await button(app.top, '发送').click()
    await expect(app.top.getByRole('log').getByRole('listitem').last()).toContainText('收到，我这就帮您看一下')

    await button(app.top, '更多工具').click()
    const chooser = page.waitForEvent('filechooser')
    await button(app.top, '图片').last().click()
    await (await chooser).setFiles('public/static/app-icons/192x192.png')
    await expect(app.top.getByRole('img', { name: '图片' }).last()).toHaveJSProperty('naturalWidth', 192)
  })

  await test.step('reads a reply while it is still coming', async () => {
    await app.open('/pages/ai/index')
    await expect(app.top.getByRole('button', { name: /^AI Token \d/ })).toBeVisible()
    await expect(app.top.getByRole('article').first()).toBeVisible()
    await app.top.getByRole('textbox', { name: '消息' }).fill('写一段推广文案')
    await button(app.top, '发送消息').click()
    await expect(app.top.getByRole('article').nth(-2)).toContainText('写一段推广文案')
    const lengths = new Set<number>()
    const grown = async () => lengths.add((await app.top.getByRole('article').last().innerText()).length).size
    await expect.poll(grown, { intervals: [50] }).toBeGreaterThan(3)
  })

  await test.step('and, in the host that docs/host.md begins with, pays through an SDK and takes a portrait', async () => {
    const [, host = ''] = (await readFile('docs/host.md', 'utf8')).split(/```(?:js\n)?/)
    await page.addInitScript(host)
    await app.open('/pages/goods/index?id=1001')
    await button(app.top, '立即购买').click()
    await button(skuPicker(app.top), '立即购买').click()
    await button(app.top, '提交订单').click()
    await app.top.getByRole('radio', { name: /^支付宝支付/ }).click()

    page.once('dialog', sdk => sdk.dismiss())
    await button(app.top, '立即支付').click()
    await expect(app.toast).toHaveText('支付已手动取消')

    page.once('dialog', async sdk => {
      const payOrderId = new URLSearchParams(sdk.message()).get('out_trade_no')
      await backend.control('payerPays', { payOrderId })
      await sdk.accept()
    })
    await button(app.top, '立即支付').click()
    await expect(app.top.getByRole('heading', { name: '支付成功', exact: true })).toBeVisible()

    await app.open('/pages/user/info')
    await button(app.top, '修改').click()
    await page.getByRole('button', { name: '拍摄', exact: true }).click()
    await expect(app.top).toContainText('头像已上传，点击保存后生效')
  })

  expect([...refused, ...app.takeUncaught()]).toEqual([])
  await browser.close()
  operator.stop()
})
