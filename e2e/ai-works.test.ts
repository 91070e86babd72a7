// What a member does with AI works once they are ordered: following, saving, publishing, finding and deleting them.
import type { APIRequestContext, Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { expect, test } from './support/test'

const WORKS_PAGE = '/pages/ai-works/index'
/**
 * The first test later searches the square for 橘猫, which is the end of this prompt, so the two
 * must change together.
 */
const PROMPT = '窗台上晒太阳的橘猫'
/**
 * Stepping the backend's time by this much takes a fresh order from being made to finished. Too
 * small a step would leave the tests waiting for a result that is still in progress.
 */
const MAKING_MS = 21_000
const PAST_PICTURE = 10001999
const PAST_VIDEO = 10001998

const VOICE = 'https://img.voltara.example/ai/voices/narration.mp3'

/**
 * The exact match matters because some names contain others: a loose '删除' would also find '删除作品',
 * and a loose '下载' would find '下载结果'.
 */
const button = (scope: Locator, name: string) => scope.getByRole('button', { name, exact: true })

const detailOf = (id: number) => `/pages/work-detail/index?id=${id}`

interface Session {
  accessToken: string
}

/**
 * Places the order over HTTP with the session's token, without going through the pages, so that a
 * test starts from a work that already exists. The id it returns is what detailOf turns into an
 * address.
 */
async function orderWork(request: APIRequestContext, { accessToken }: Session, order: object) {
  const answer = await request.post('/__hosts/api.voltara.example/app-api/ai/order/capability/submit', {
    headers: { authorization: `Bearer ${accessToken}` },
    data: order,
  })
  return (await answer.json()).data.orderId as number
}

/**
 * Later counts rest on the two pictures asked for here: an album of 2, '2/2 已完成', and two held
 * downloads. The capability can be swapped, as the test of the note does, while prompt and count
 * stay the same.
 */
const orderTwoPictures = (request: APIRequestContext, session: Session, capabilityCode = 'gpt-image2') =>
  orderWork(request, session, { capabilityCode, inputs: { prompt: PROMPT, imageCount: 2 } })

// Every test starts signed in as the default member. The first test changes to another one halfway
// by signing in again with an id.
test.beforeEach(({ app }) => app.signIn())

test('a work is saved and published, and another member copies it', async ({ app, backend, phone, page }) => {
  const { top, toast, dialog } = app
  const id = await orderTwoPictures(page.request, await backend.openSession())
  await app.open(detailOf(id))
  await expect(top.getByText('作品正在生成', { exact: true })).toBeVisible()
  // The page is already open and is not loaded again, so the finished text can appear only if the
  // page itself asks for news. The longer timeout below leaves room for that.
  await backend.control('stepTime', { ms: MAKING_MS })
  await expect(top.getByText('作品已生成')).toBeVisible({ timeout: 15_000 })
  await expectAccessible(page)

  await button(top, '下载结果').click()
  await expect(toast).toHaveText('已全部保存')
  expect(await phone.get('album')).toHaveLength(2)
  // Permission is taken away after one successful save, so the same button is seen both to save
  // and to explain a refusal.
  await phone.set('permissions', { albumAuthorized: 'denied' })
  await button(top, '下载结果').click()
  await expect(toast).toHaveText('请打开相册权限后重试')

  await top.getByRole('switch').click()
  await button(dialog, '取消').click()
  // A cancelled dialog must leave the switch off: it shows what has been published, not what was
  // tapped.
  await expect(top.getByRole('switch')).not.toBeChecked()
  await top.getByRole('switch').click()
  await button(dialog, '确认发布').click()
  await expect(toast).toHaveText('已发布到灵感广场')
  await expect(top.getByRole('switch')).toBeChecked()

  // From here on the viewer is not the owner, which is what makes the hidden order number and cost
  // below worth checking.
  await app.signIn(10003)
  await app.open('/pages/ai-inspiration/index')
  await top.getByRole('searchbox').fill('橘猫')
  await button(top, '搜索').click()
  await expect(top.getByRole('article')).toHaveCount(1)
  await expectAccessible(page)
  await top.getByText(PROMPT).click()
  // Wait for this before counting what is absent. A count of 0 also holds on a page that has not
  // been drawn yet, so the next check would pass too early.
  await expect(top.getByText('发布时间')).toBeVisible()
  await expect(top.getByText(/订单号|消耗算力/)).toHaveCount(0)
  await button(top, '一键复刻').click()
  await expect(top.getByRole('textbox', { name: '提示词' })).toHaveValue(PROMPT)
  await expect(top.getByText('25.00算力').first()).toBeVisible()
})

test('a withdrawn work leaves the square, and a failed withdrawal leaves the switch on', async ({ app, backend }) => {
  const { top, toast, dialog } = app
  // Publishing and withdrawing go through the same switch and dialog and differ only in the text
  // of the confirming button.
  async function flip(confirmText: string) {
    await top.getByRole('switch').click()
    await button(dialog, confirmText).click()
  }
  await app.open(detailOf(PAST_PICTURE))
  await flip('确认发布')
  // Publishing has to be over before the failure is set up. Withdrawing calls the same endpoint,
  // so a failure set too early could hit the publishing instead.
  await expect(top.getByText('已发布，可随时关闭开关下架')).toBeVisible()
  await backend.fail('/ai/order/inspiration/publish')
  await flip('确认下架')
  await expect(toast).toHaveText('网络错误，请检查网络连接')
  await expect(top.getByRole('switch')).toBeChecked()
  // The failure was spent on the attempt before, so the same steps now succeed without anything
  // being reset.
  await flip('确认下架')
  await expect(toast).toHaveText('已从广场下架')
  await expect(top.getByRole('switch')).not.toBeChecked()
  // The owner is still signed in, yet the work must not be found when it is reached by way of the
  // square.
  await app.open(`${detailOf(PAST_PICTURE)}&source=inspiration`)
  await expect(top.getByText('作品不存在', { exact: true })).toBeVisible()
})

test('pulling the square down brings its first page again', async ({ app }) => {
  await app.open('/pages/ai-inspiration/index')
  const cards = app.top.getByRole('article')
  await expect(cards).toHaveCount(12)
  await app.scrollToEnd()
  await expect(cards).toHaveCount(24)
  // The cards scroll inside this element and not in the window, so it is the one taken back to the
  // top before the pull.
  await app.top.locator('.page-scroll').evaluate(scroller => scroller.scrollTo(0, 0))
  await app.pullDown()
  // A page holds 12 cards: 12 at first, 24 after scrolling, and 12 again once the pull has
  // replaced the list. A refresh that added to the list, or kept both pages, would not give 12.
  await expect(cards).toHaveCount(12)
})

test('a work stays on screen, and is still followed, when a refresh is refused', async ({ app, backend, page }) => {
  await app.open(detailOf(await orderTwoPictures(page.request, await backend.openSession())))
  // The first load must have succeeded before the refusal is set up, or there would be no work on
  // screen to keep.
  await expect(app.top.getByText(PROMPT)).toBeVisible()
  // The backend does answer here, but with a code other than 0. The page is expected to show that
  // answer's own message, not the one for a lost connection.
  await backend.fail('/ai/order/get', { answer: { code: 1040002099, message: '任务状态同步中' } })
  await app.pullDown()
  await expect(app.toast).toHaveText('任务状态同步中')
  await expect(app.top.getByText(PROMPT)).toBeVisible()
  // Finishing the work after the refusal shows that one refused refresh has not ended the
  // following.
  await backend.stepTime(MAKING_MS)
  await expect(app.top.getByText('作品已生成')).toBeVisible({ timeout: 15_000 })
})

test('a note shows its steps while it is made, and keeps them with a new QR', async ({ app, backend, page, phone }) => {
  const { top, toast } = app
  await app.open(detailOf(await orderTwoPictures(page.request, await backend.openSession(), 'xhs-oneclick')))
  await expect(top.getByText('自动生成中')).toBeVisible()
  await backend.stepTime(MAKING_MS)
  await expect(top.getByText('2/2 已完成')).toBeVisible({ timeout: 15_000 })

  const qr = top.getByRole('img', { name: '小红书发布二维码' })
  // The toast alone would not prove that the picture changed, so the old address is kept to
  // compare with the new one.
  const formerQr = (await qr.getAttribute('src')) ?? ''
  await button(top, '刷新二维码').click()
  await expect(toast).toHaveText('二维码已刷新')
  await expect(qr).not.toHaveAttribute('src', formerQr)
  await expect(top.getByText('2 页已生成')).toBeVisible()

  await button(top, '一键下载').click()
  await expect(toast).toHaveText('已全部保存')
  expect(await phone.get('album')).toHaveLength(2)
})

test('a video is saved to the album', async ({ app, phone }) => {
  await app.open(detailOf(PAST_VIDEO))
  await button(app.top, '下载视频').click()
  await expect(app.toast).toHaveText('已保存到相册')
  expect(await phone.get('album')).toHaveLength(1)
})

test('a video that comes slowly is saved once, though its page is left meanwhile', async ({ app, page, phone }) => {
  // The empty function only gives the variable a value to start with. A promise runs its callback
  // at once, so by the next line arrive already releases the promise.
  let arrive = () => {}
  const line = new Promise<void>(resolve => (arrive = resolve))
  await page.route('**/orchard.mp4', async route => {
    // Only the download made by script is held back; a player asking for the same file is let
    // through. All held requests wait for the same promise, so one call of arrive frees them
    // together.
    if (route.request().resourceType() === 'xhr') await line
    await route.continue()
  })
  await app.open(WORKS_PAGE)
  await app.go(detailOf(PAST_VIDEO))
  await button(app.top, '下载视频').tap()
  // The shield lies over it, which the driver would wait for.
  await button(app.top, '返回').tap({ force: true })
  await expect(page).toHaveURL(WORKS_PAGE)
  // The download must outlive the page that started it. The reopened page answers a second tap
  // with '下载中，请稍候', and the album holding 1 video at the end proves that no second copy was saved.
  await app.go(detailOf(PAST_VIDEO))
  await button(app.top, '下载视频').tap()
  await expect(app.toast).toHaveText('下载中，请稍候')
  arrive()
  await expect(app.toast).toHaveText('已保存到相册')
  expect(await phone.get('album')).toHaveLength(1)
})

test('pictures that come slowly hold nobody up who has left their page', async ({ app, backend, page, phone }) => {
  // Each held request adds its own release function, so the test can let the pictures through one
  // at a time, in the order they were asked for.
  const arrivals: (() => void)[] = []
  await page.route('**/ai/results/**', async route => {
    if (route.request().resourceType() === 'xhr') await new Promise<void>(resolve => arrivals.push(resolve))
    await route.continue()
  })
  const id = await orderTwoPictures(page.request, await backend.openSession())
  await backend.stepTime(MAKING_MS)
  await app.open(WORKS_PAGE)
  await app.go(detailOf(id))
  await button(app.top, '下载结果').tap()
  await expect.poll(() => arrivals.length).toBe(1)
  // The shield lies over it, which the driver would wait for.
  await button(app.top, '返回').tap({ force: true })
  await expect(page).toHaveURL(WORKS_PAGE)
  arrivals[0]?.()
  // The second request shows up only after the first is released, since the pictures are fetched
  // one after another. Here it also shows that the saving went on after its page was left.
  await expect.poll(() => arrivals.length).toBe(2)
  // One picture is still held at this point, so a tab that answers the tap proves that the wait
  // does not block the other pages.
  await app.top.getByRole('tab', { name: '素材库' }).tap()
  arrivals[1]?.()
  await expect(app.toast).toHaveText('已全部保存')
  expect(await phone.get('album')).toHaveLength(2)
})

test('a dubbed voice is heard, saved and used for the next work', async ({ app, backend, page, phone }) => {
  const { top } = app
  const order = { capabilityCode: 'text-to-speech', inputs: { text: '大家好', voiceId: '温柔女声' } }
  const id = await orderWork(page.request, await backend.openSession(), order)
  await backend.stepTime(MAKING_MS)

  // A locator looks for its element each time it is used. This one can therefore be made before
  // any page is open, and later finds the player of the materials tab as well.
  const player = top.locator('audio')
  // A time above 0 means that sound has really advanced, which a call of play() alone would not
  // show.
  const soundsFor = async () => (await player.evaluate((audio: HTMLAudioElement) => audio.currentTime)) > 0
  await app.open(detailOf(id))
  await expectAccessible(page)
  await player.evaluate((audio: HTMLAudioElement) => audio.play())
  await expect.poll(soundsFor).toBe(true)
  // The phone is told beforehand how to answer, and records the call. The address it was given is
  // then compared whole with VOICE.
  await phone.script('openUrl', { answer: { ok: true } })
  await button(top, '下载').click()
  await expect.poll(() => phone.calls('openUrl')).toEqual([VOICE])

  await app.open(`${WORKS_PAGE}?tab=materials`)
  await button(top, '音频').click()
  await top.getByRole('button', { name: /AI配音/ }).click()
  await expect.poll(soundsFor).toBe(true)

  await app.open('/pages/ai-create/index?feature=digital')
  await top.getByRole('button', { name: /选择音频文件/ }).click()
  await button(page.locator('body'), '从素材库选择').click()
  await top
    .getByRole('dialog')
    .getByRole('button', { name: /AI配音/ })
    .click()
  await expect(top.getByRole('button', { name: /已选择音频/ })).toBeVisible()

  // The platform is changed before the page is opened again. On H5 the same button is expected to
  // start a browser download instead of calling openUrl.
  await phone.set('platform', 'H5')
  await app.open(detailOf(id))
  // Start listening before the click: a download that began earlier than the listener would be
  // missed, and the test would wait in vain.
  const downloading = page.waitForEvent('download')
  await button(top, '下载').click()
  expect((await downloading).suggestedFilename()).toMatch(/^audio-\d+\.mp3$/)
})

test('every picture that can be seen is saved, also after one that is gone', async ({ app, backend, phone }) => {
  // The missing picture comes first on purpose. Saving must go on past it to the relative and the
  // absolute address, which gives '已保存 2/3' and an album of 2.
  const resultImages = ['/ai/gone.webp', '/ai/works/fox.webp', 'https://img.voltara.example/ai/works/teapot.webp']
  // Despite its name, fail serves here to replace the answer by a successful one with made-up
  // data, so work 1 need not exist in the backend.
  await backend.fail('/ai/order/get', { answer: { code: 0, data: { id: 1, status: 'completed', resultImages } } })
  await app.open(detailOf(1))
  // A picture that has not loaded has a natural width of 0, so this waits until the second one can
  // really be seen.
  await expect(app.top.getByRole('img', { name: '生成结果 2' })).not.toHaveJSProperty('naturalWidth', 0)
  await button(app.top, '下载结果').click()
  await expect(app.toast).toHaveText('已保存 2/3')
  expect(await phone.get('album')).toHaveLength(2)
})

test('a swiped work is deleted, and the next page skips none', async ({ app, page }) => {
  const { top, toast, dialog } = app
  await app.open(WORKS_PAGE)
  const rows = top.getByRole('article')
  await expect(rows).toHaveCount(10)
  await expectAccessible(page)
  const { x = 0, y = 0 } = (await rows.first().boundingBox()) ?? {}
  // The swipe goes 100 pixels to the left, from 280 to 180 within the row. The steps in between
  // produce the series of moves that a finger would make.
  await page.mouse.move(x + 280, y + 50)
  await page.mouse.down()
  await page.mouse.move(x + 180, y + 50, { steps: 5 })
  await page.mouse.up()
  await button(top, '删除').click()
  await button(dialog, '删除').click()
  await expect(toast).toHaveText('已删除')

  // One scroll may bring just one more page, so scrolling and checking are repeated together. The
  // short timeout inside lets a try give up quickly and scroll again.
  await expect(async () => {
    await app.scrollToEnd()
    await expect(top.getByText('没有更多了')).toBeVisible({ timeout: 500 })
  }).toPass()
  // One deletion from 25 works leaves 24. After it the later works move up by one, so asking for
  // the next page as if nothing had changed would skip one and end at 23.
  await expect(rows).toHaveCount(24)
})

test('the list follows a work that is being made, which cannot be deleted meanwhile', async ({
  app,
  backend,
  page,
}) => {
  await orderTwoPictures(page.request, await backend.openSession())
  await app.open(WORKS_PAGE)
  const newest = app.top.getByRole('article').first()
  await expect(newest.getByRole('progressbar')).toBeVisible()
  // The progress bar has been seen by now, so the row is drawn and the missing button means
  // something.
  await expect(button(newest, '删除作品')).toHaveCount(0)
  await backend.control('stepTime', { ms: MAKING_MS })
  await expect(newest.getByText('25.00算力', { exact: true })).toBeVisible({ timeout: 15_000 })
})

test('the library shows what finished works have made', async ({ app: { top, open } }) => {
  await open(`${WORKS_PAGE}?tab=materials`)
  await button(top, '音频').click()
  await expect(top.getByText('还没有素材')).toBeVisible()
  await button(top, '文案').click()
  await top.getByRole('button', { name: /AI爆款图文/ }).click()
  await expect(top.getByRole('dialog')).toContainText('真心想安利')
  await button(top, '关闭预览').click()
  await top.getByRole('tab', { name: '我的作品' }).click()
  await expect(top.getByRole('article')).toHaveCount(10)
})

test('the home leads to the tools of a zone and to the women studio', async ({ app, page, phone }) => {
  const { top } = app
  await app.open('/pages/ai-home/index')
  await expect(top.getByText('数字人专栏')).toBeVisible()
  await expect(top.getByText('已完成')).toHaveCount(2)
  await expectAccessible(page)
  await button(top, '打开图片创作专区').click()
  await top.getByRole('searchbox').fill('线稿')
  await expect(top.getByText('1 项能力')).toBeVisible()
  await top.getByRole('button', { name: /线稿上色/ }).click()
  // Any toast will do here; its wording is left open.
  await expect(app.toast).toBeVisible()

  await phone.pressBackKey()
  await button(top, '打开她创作专区').click()
  await top.getByRole('tab', { name: '照片修复' }).click()
  await top.getByRole('button', { name: /老照片修复/ }).click()
  // The tool must be opened with its capability and with the studio it was chosen from, so both
  // are looked for in the address.
  await expect(page).toHaveURL(/capabilityCode=women-restore&source=women-studio&studio=/)
})

test('the promise leads to the policy and back, and closing it agrees to nothing', async ({ app, phone }) => {
  const { top } = app
  await app.open('/pages/ai-create/index?feature=digital')
  await button(top, '《声音克隆使用须知》').click()
  await top.getByRole('link', { name: '《隐私协议》' }).click()
  await expect(top.getByText('Voltara隐私政策')).toBeVisible()
  await phone.pressBackKey()
  // Coming back from the policy must find the promise still open and ready to be accepted. Closing
  // it is a separate choice, which leaves the box unticked.
  await expect(button(top, '我已知晓，同意')).toBeEnabled()
  await button(top.getByRole('dialog'), '关闭').click()
  await expect(top.getByRole('checkbox', { name: '我已阅读并同意' })).not.toBeChecked()
})

test('without a connection nothing reads as empty, and a tap brings it back', async ({ app, backend }) => {
  const { top } = app
  // Only the API's host is cut off, so the app keeps running and has to show the failure itself.
  const setOnline = (online: boolean) => backend.control('setHostOnline', { host: 'api.voltara.example', online })
  await app.open(WORKS_PAGE)
  await expect(top.getByRole('article')).toHaveCount(10)
  await setOnline(false)
  await button(top, '失败').click()
  await expect(top.getByText('作品加载失败')).toBeVisible()
  await top.getByText('创作', { exact: true }).click()
  await expect(button(top, '作品加载失败，点击重试')).toBeVisible()
  await setOnline(true)
  // The works and the zones report their failures separately, so this retry is the one belonging
  // to the zones.
  await button(top, '创作专区配置加载失败，点击重试').click()
  await expect(button(top, '打开图片创作专区')).toBeVisible()
})
