import type { Locator, Page } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { pickFromGallery } from './support/gallery'
import { signInByPassword } from './support/login-page'
import { expect, test } from './support/test'
import { touch } from './support/touch'

const CREATE = '/pages/ai-create/index'
const SUBMIT = '/ai/order/capability/submit'

const button = (page: Page, name: string | RegExp) =>
  page.locator('.page:not([inert]), [role$=dialog]').getByRole('button', { name, exact: true }).last()

/** Answers the system's file chooser, which the tap opens. */
async function chooseFile(page: Page, tap: string, file: Parameters<Page['setInputFiles']>[1]) {
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: tap }).click()
  await (await chooser).setFiles(file)
}

async function choosePicture(page: Page) {
  await button(page, /选择图片/).click()
  await page.getByRole('button', { name: '从素材库选择' }).click()
  await page
    .getByRole('dialog', { name: '选择图片素材' })
    .getByRole('button', { pressed: false, name: /^选择/ })
    .first()
    .click()
  await expectAccessible(page)
  await button(page, '确认使用').click()
}

async function photo(page: Page, width: number, height: number) {
  const url = await page.evaluate(
    size => {
      const canvas = Object.assign(document.createElement('canvas'), size)
      canvas.getContext('2d')?.fillRect(0, 0, size.width, size.height)
      return canvas.toDataURL()
    },
    { width, height },
  )
  return { name: 'photo.png', mimeType: 'image/png', buffer: Buffer.from(url.split(',')[1] ?? '', 'base64') }
}

const [WHITE, BLACK] = ['255,255,255,255', '0,0,0,255']

/** The uploaded mask's size, and its colour at these pixels. */
const readMask = (section: Locator, ...pixels: [x: number, y: number][]) =>
  section.getByRole('img', { name: '涂抹区域' }).evaluate(async (picture: HTMLImageElement, pixels) => {
    await picture.decode()
    const size = { width: picture.naturalWidth, height: picture.naturalHeight }
    const pen = Object.assign(document.createElement('canvas'), size).getContext('2d')
    pen?.drawImage(picture, 0, 0)
    return { ...size, colours: pixels.map(([x, y]) => pen?.getImageData(x, y, 1, 1).data.join()) }
  }, pixels)

test('two pictures are priced, confirmed, made and paid for', async ({ app, backend, page }) => {
  const confirmation = page.getByRole('dialog', { name: '确认生成' })
  async function order(balance: string) {
    await button(page, '立即生成').click()
    await expect(confirmation).toContainText(`当前余额${balance}算力`)
    await button(page, '确认生成').click()
    await expect(app.toast).toHaveText('任务已提交')
    await expect(app.top).toContainText('作品正在生成')
    await backend.stepTime(20_000)
  }

  await page.clock.install()
  await app.signIn()
  await app.open()
  await button(page, /AI创作/).click()
  await button(page, '打开图片创作专区').click()
  await button(page, /一句话生成图片/).click()
  await button(page, '山间日出').click()
  await expect(app.top).toContainText('预计消耗12.50算力')
  await button(page, '2张').click()
  await expect(app.top).toContainText('预计消耗25.00算力')
  await expectAccessible(page)
  await order('3680.12')
  await page.clock.fastForward(8000)
  await expect(app.top).toContainText('作品已生成')
  await expect(app.top.locator('img[src*="/ai/results/"]')).toHaveCount(2)

  await app.go(`${CREATE}?feature=image&prompt=违禁的画面`)
  await order('3655.12')
  await page.clock.fastForward(8000)
  await expect(app.top).toContainText(/本次生成未完成.*内容安全校验未通过.*退回算力12.50算力/s)
  await app.go(`${CREATE}?feature=image&prompt=海`)
  await button(page, '立即生成').click()
  await expect(confirmation).toContainText('当前余额3655.12算力')
})

test('an order whose answer is lost is found among the works', async ({ app, backend, page }) => {
  await app.signIn()
  await app.open(`${CREATE}?feature=image&prompt=雨后的石板路`)
  await backend.fail(SUBMIT, { drop: true })
  await button(page, '立即生成').click()
  await button(page, '确认生成').click()
  await expect(app.dialog).toContainText('任务可能已经提交')
  await button(page, '查看作品').click()
  await expect(app.top.getByRole('article').first()).toContainText(/生图\/改图.*(排队中|生成中)/s)
})

test('the mask of a portrait photo lies on what was painted', async ({ app, page, phone }) => {
  const section = app.top.getByRole('region', { name: '涂抹要处理的区域' })
  await phone.set('platform', 'H5')
  await app.signIn()
  await app.open(`${CREATE}?feature=aiWatermarkRemove`)
  await button(page, /开始涂抹/).click()
  await expect(app.toast).toHaveText('请先上传需要处理的图片')

  await button(page, /选择图片/).click()
  await chooseFile(page, '从本地上传', await photo(page, 600, 1200))
  await expect(section).toContainText('所在区域涂白')
  await button(page, /开始涂抹/).click()
  await button(page, '完成涂抹').click()
  await expect(app.toast).toHaveText('请先涂抹要去除的区域')
  await expectAccessible(page)

  const stage = await page.getByRole('img', { name: '涂抹画布' }).boundingBox()
  if (!stage) throw new Error('There is no stage')
  const photoLeft = stage.x + (stage.width - stage.height / 2) / 2
  await page.mouse.move(photoLeft + 4, stage.y + 4)
  await page.mouse.down()
  await page.mouse.move(photoLeft + 30, stage.y + 30, { steps: 5 })
  await page.mouse.up()
  await button(page, '完成涂抹').click()
  await expect(section).toContainText('已涂抹')

  const mask = await readMask(section, [2, 2], [170, 20])
  expect(mask).toEqual({ width: 600, height: 1200, colours: [WHITE, BLACK] })

  await button(page, '点击更换').click()
  await chooseFile(page, '从本地上传', await photo(page, 800, 600))
  await expect(section).toContainText('必填')
})

test('a finger paints the mask and scrolls nothing, and a second one paints nothing', async ({ app, page, phone }) => {
  const section = app.top.getByRole('region', { name: '涂抹要处理的区域' })
  const canvas = page.getByRole('img', { name: '涂抹画布' })
  await phone.set('platform', 'H5')
  await app.signIn()
  await app.open(`${CREATE}?feature=aiWatermarkRemove`)
  await button(page, /选择图片/).click()
  await chooseFile(page, '从本地上传', await photo(page, 1000, 1000))
  await expect(section).toContainText('所在区域涂白')
  await button(page, /开始涂抹/).click()
  await canvas.tap({ trial: true })
  const stage = await canvas.boundingBox()
  if (!stage) throw new Error('There is no stage')

  const session = await page.context().newCDPSession(page)
  /** Each finger's place, in thousandths of the stage. */
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: [number, number][]) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: fingers.map(([x, y], id) => ({
        id,
        x: stage.x + (stage.width * x) / 1000,
        y: stage.y + (stage.height * y) / 1000,
      })),
    })
  await touch('touchStart', [200, 200])
  await touch('touchMove', [200, 500])
  await touch('touchStart', [200, 500], [800, 200])
  await touch('touchMove', [200, 1100], [800, 400])
  await touch('touchEnd')
  await touch('touchStart', [500, 500])
  await touch('touchEnd')
  expect(await canvas.boundingBox()).toEqual(stage)

  await button(page, '完成涂抹').tap()
  const mask = await readMask(section, [200, 350], [200, 995], [500, 500], [800, 300], [350, 750])
  expect(mask.colours).toEqual([WHITE, WHITE, WHITE, BLACK, BLACK])
})

test('a photo that is larger than a canvas can be gets a mask that is half as fine', async ({ app, page, phone }) => {
  const section = app.top.getByRole('region', { name: '涂抹要处理的区域' })
  // An iPhone draws the line at 16 megapixels.
  await page.addInitScript(() => {
    const { toBlob } = HTMLCanvasElement.prototype
    HTMLCanvasElement.prototype.toBlob = function (take, ...format) {
      if (this.width * this.height > 500_000) take(null)
      else toBlob.call(this, take, ...format)
    }
  })
  await phone.set('platform', 'H5')
  await app.signIn()
  await app.open(`${CREATE}?feature=aiWatermarkRemove`)
  await button(page, /选择图片/).click()
  await chooseFile(page, '从本地上传', await photo(page, 1000, 1000))
  await expect(section).toContainText('所在区域涂白')
  await button(page, /开始涂抹/).click()
  await page.getByRole('img', { name: '涂抹画布' }).click()
  await button(page, '完成涂抹').click()
  expect(await readMask(section, [250, 250], [20, 250])).toEqual({ width: 500, height: 500, colours: [WHITE, BLACK] })
})

test('a scroll that begins on the slider orders no more pictures', async ({ app, page }) => {
  await app.signIn()
  await app.open(CREATE)
  const slider = app.top.getByRole('slider', { name: '生成数量' })
  await slider.waitFor()
  await app.scrollToEnd()
  const { x = 0, y = 0, width = 0, height = 0 } = (await slider.boundingBox()) ?? {}
  await touch(page, ...[0, 20, 60, 120].map(down => [{ x: x + width / 2, y: y + height / 2 + down }]))
  await expect(slider).toHaveAttribute('aria-valuetext', '1张')
})

test('a photo talks, once the use of the voice has been agreed to', async ({ app, backend, page }) => {
  await page.clock.install()
  await app.signIn()
  await app.open(`${CREATE}?feature=digital`)
  await choosePicture(page)

  await button(page, /选择音频文件/).click()
  await page.getByRole('button', { name: '从本地上传' }).click()
  await expect(app.toast).toHaveText('请先阅读并勾选声音使用须知')
  await app.top.getByText('《声音克隆使用须知》').click()
  await expect(button(page, /我已知晓，同意（\ds）/)).toBeVisible()
  await page.clock.runFor(4000)
  await button(page, '我已知晓，同意').click()
  await button(page, /选择音频文件/).click()
  await chooseFile(page, '从本地上传', 'sandbox/pictures/ai/voices/daily.mp3')
  await expect(app.top).toContainText('已选择音频')

  await button(page, '立即生成').click()
  await button(page, '确认生成').click()
  await expect(app.top).toContainText('作品正在生成')
  expect(await backend.calls(SUBMIT)).toMatchObject([{ body: { inputs: { audio: expect.stringMatching(/\.mp3$/) } } }])

  await backend.stepTime(20_000)
  await app.go('/pages/ai-works/index')
  const work = app.top.getByRole('article').first()
  await expect(work).toContainText(/照片数字人.*已完成/s)
  await work.hover({ position: { x: 280, y: 50 } })
  await page.mouse.down()
  await page.mouse.move(160, ((await work.boundingBox())?.y ?? 0) + 50, { steps: 5 })
  await page.mouse.up()
  await app.top.getByRole('button', { name: '删除', exact: true }).click()
  await app.dialog.getByRole('button', { name: '删除', exact: true }).click()
  await expect(app.toast).toHaveText('已删除')
})

test('a dialogue is made of pairs, in order', async ({ app, page }) => {
  await app.signIn()
  await app.open(`${CREATE}?feature=digitalHumanVideo&capabilityCode=digital-human-dialogue`)
  await button(page, /添加图片/).click()
  await pickFromGallery(page, '苹果', '花束')
  await expect(button(page, /请先上传第1组音频/)).toBeDisabled()
  await button(page, '立即生成').click()
  await expect(app.toast).toHaveText('图片和音频数量需要一一对应')

  await app.top.getByRole('checkbox', { name: '我已阅读并同意' }).check()
  for (const pair of [1, 2]) {
    await button(page, new RegExp(`对应第${pair}张图片`)).click()
    await chooseFile(page, '从本地上传', 'sandbox/pictures/ai/voices/daily.mp3')
  }
  await expect(app.top).toContainText('预计消耗90.00算力')
  await button(page, '移除第1组').click()
  await expect(app.top).toContainText('预计消耗45.00算力')
})

test('a voice asset needs no consent, and is sent with its id', async ({ app, backend, page }) => {
  await app.signIn()
  await app.open(`${CREATE}?feature=realPersonSinging`)
  await choosePicture(page)
  await button(page, /选择我的声音/).click()
  await button(page, /沉稳旁白/).click()
  await button(page, '立即生成').click()
  await button(page, '确认生成').click()
  await expect(app.top).toContainText('作品正在生成')
  expect(await backend.calls(SUBMIT)).toMatchObject([
    { body: { inputs: { audioSource: 'asset', audioAssetId: 7102 } } },
  ])
})

test('a lost line is not an empty library', async ({ app, backend, page }) => {
  const picker = page.getByRole('dialog', { name: '选择视频素材' })
  await app.signIn()
  await app.open(`${CREATE}?feature=videoHdRepair`)
  await backend.fail('/ai/order/page')
  await button(page, /选择视频文件/).click()
  await page.getByRole('button', { name: '从素材库选择' }).click()
  await expect(app.toast).toHaveText('素材库加载失败')
  await button(page, '重新加载').click()
  await picker
    .getByRole('button', { name: /点击选择并回填/ })
    .first()
    .click()
  await expect(app.top).toContainText('已选择视频')
})

test('a video of more than a minute is turned down', async ({ app, page }) => {
  await page.addInitScript(() => Object.defineProperty(HTMLMediaElement.prototype, 'duration', { get: () => 61 }))
  await app.signIn()
  await app.open(`${CREATE}?feature=videoHdRepair`)
  await button(page, /选择视频文件/).click()
  await chooseFile(page, '从本地上传', 'sandbox/pictures/videos/orchard.mp4')
  await expect(app.toast).toHaveText('视频时长不能超过60秒')
  await expect(app.top).not.toContainText('已选择视频')
})

test("a mini program's task outlives the login, and leads back there", async ({ app, backend, page }) => {
  // The toast may be gone by the time the page has come.
  await Promise.all([
    expect(app.toast).toHaveText('请先登录TavAI，登录后继续任务'),
    app.open(`${CREATE}?source=posterTask&handoffToken=picture-task`),
  ])
  await signInByPassword(app.top)

  await expect(page.getByRole('dialog', { name: '任务引导' })).toContainText('第 1 步 / 3')
  await expectAccessible(page)
  for (const name of ['下一步', '下一步', '开始生成']) await button(page, name).click()
  await expect(app.top.getByRole('textbox', { name: '提示词' })).toHaveValue(/可视空气炸锅/)
  await expect(app.top.getByRole('region', { name: '上传图片' })).toContainText('2/2')

  await button(page, '生成任务图文').click()
  await button(page, '确认生成').click()
  await expect.poll(() => backend.calls('/member/wx-shop-task/aigc-generate')).toHaveLength(1)
  await backend.stepTime(10_000)
  await expect(app.dialog).toContainText('任务图文已生成')
  await button(page, '返回任务').click()
  await expect(page.getByRole('dialog', { name: '已打开小程序' })).toContainText(
    '/pages/active/poster-task/detail?id=301',
  )
})

test("a task's video that was ordered before the app was started anew is reported, not bought again", async ({
  app,
  backend,
  page,
}) => {
  const orders = () => backend.calls('/ai/order/video/generate')
  await app.signIn()
  await app.open(`${CREATE}?source=posterTask&handoffToken=video-task&taskType=VIDEO_ACCOUNT`)
  await button(page, '不再提示').click()
  await button(page, '生成任务视频').click()
  await button(page, '确认生成').click()
  await expect.poll(orders).toHaveLength(1)
  await expect.poll(() => backend.calls('/member/wx-shop-task/aigc-result')).toHaveLength(1)

  await app.reload()
  await expect(app.dialog).toContainText('任务已提交')
  await button(page, '取消').click()
  await backend.stepTime(30_000)
  await button(page, '生成任务视频').click()
  await expect(app.dialog).toContainText('任务视频已生成')
  expect(await orders()).toHaveLength(1)
})

test("a task's video costs what was confirmed, though its picture comes late", async ({ app, backend, page }) => {
  let arrive = () => {}
  const line = new Promise<void>(resolve => (arrive = resolve))
  const link = 'https://img.voltara.example/share/88001'
  await page.route('**/share/88001', async route => {
    await line
    await route.fulfill({ path: 'sandbox/pictures/goods/airfryer-1.webp' })
  })
  const task = { taskId: 302, enrollId: 5302, taskType: 'VIDEO_ACCOUNT', taskImageUrls: [link] }
  await backend.fail('/member/wx-shop-task/ai-handoff/get', { answer: { code: 0, data: task } })
  await app.signIn()
  await app.open(`${CREATE}?source=posterTask&handoffToken=video-task&taskType=VIDEO_ACCOUNT`)
  await button(page, '不再提示').tap()
  await button(page, '生成任务视频').tap()
  await expect(page.getByRole('dialog', { name: '确认生成' })).toContainText('生成时长4s')
  // Sooner it would be the second half of a double tap.
  await page.waitForTimeout(600)
  await button(page, '确认生成').tap()
  await expect(button(page, '提交中...')).toBeVisible()
  await button(page, '15s').tap()
  arrive()
  await expect
    .poll(() => backend.calls('/ai/order/video/generate'))
    .toMatchObject([{ body: { duration: '4', imageUrls: [expect.stringContaining('/uploads/')] } }])
})
