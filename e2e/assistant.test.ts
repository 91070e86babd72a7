/*
 * Drives the assistant's conversations in a real browser, while the backend's time, delays and
 * answers are set by the tests. Most tests sign in, open the assistant and then act through the
 * helpers of assistantOn, which look up their elements afresh at each use and so survive reloads
 * and changes of tab. The state under test lives in several places: the rows on screen, the local
 * storage, and the conversation held by the backend. Delays and replaced answers therefore have to
 * be set before the step that they are meant to affect.
 */
import type { Page } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { pickFromGallery } from './support/gallery'
import { signInByPassword } from './support/login-page'
import { expect, test } from './support/test'

const ASSISTANT = '/pages/ai/index'
const NEWCOMER = 10002

/**
 * Pages beneath the current one stay in the document but are inert, so the selector keeps to the
 * page on top. Names of buttons match in part here, unlike in tests that ask for an exact name.
 */
function assistantOn(page: Page) {
  const top = page.locator('.page:not([inert])')
  const button = (name: string | RegExp) => top.getByRole('button', { name })
  const input = top.getByRole('textbox', { name: '消息' })
  return {
    button,
    input,
    rows: top.getByRole('article'),
    tab: (name: string) => top.getByRole('navigation', { name: 'AI 导航' }).getByText(name).click(),
    async send(text: string) {
      await input.fill(text)
      await button('发送消息').click()
    },
    // The button that opens the sheet bears the name of the model in use, so the caller has to
    // know which one is selected at that moment.
    async chooseModel(current: string, vendor: string, name: string) {
      await button(current).click()
      const sheet = top.getByRole('dialog', { name: '选择模型' })
      await sheet.getByText(vendor, { exact: true }).click()
      await sheet.getByText(name).click()
    },
    async openConversation(title: string) {
      await button('打开历史会话').click()
      await top.getByRole('dialog', { name: '历史对话' }).getByText(title).click()
    },
  }
}

test('a first conversation grows, and is whole after another tab and a restart', async ({ app, page }) => {
  const { button, input, rows, tab, send } = assistantOn(page)
  await app.signIn(NEWCOMER)
  await app.open()
  await app.top.getByText('AI助手').first().click()
  await tab('对话')
  await expect(button('AI Token 2.5万')).toBeVisible()
  await expect(app.top.getByText('你好，今天想聊什么？')).toBeVisible()

  await button('写一段推广文案').click()
  await expect(input).toHaveValue('帮我写一段自然、有吸引力的推广文案')
  // A suggestion only fills the field. Nothing may be sent until the button is pressed.
  await expect(rows).toHaveCount(0)
  await expectAccessible(page)
  await button('发送消息').click()
  await expect(rows.last()).toContainText('思考中')
  await expect(input).toBeDisabled()
  await expect(button('新建对话')).toBeDisabled()
  // Catches the reply halfway: '好东西' is there, but '更贴切' has not followed yet. A reply that
  // appeared all at once would never meet this condition. The s flag lets the dot cross line
  // breaks.
  await page.waitForFunction(() => /好东西(?!.*更贴切)/s.test(document.body.textContent))
  await expect(rows.last()).toContainText('写得更贴切。')
  await expect(app.top.getByText('回复结束')).toBeAttached()

  await tab('作品')
  await expect(input).toBeHidden()
  await tab('对话')
  await send('你好')
  await expect(rows.last()).toContainText('今天想从哪件事开始？')
  await page.reload()
  // The text of a row includes its copy button, which is why the member's own messages end in 复制.
  // After the reload all four rows must return, in order and complete.
  await expect(rows).toHaveText([/推广文案复制$/, /好东西.*更贴切。/s, /你好复制$/, /你好！/])
  await button('打开历史会话').click()
  await expect(app.top.getByText('1 个会话')).toBeVisible()
})

test('a message that is sent while the tab is being left is answered', async ({ app, backend, page }) => {
  const { button, rows, input, tab } = assistantOn(page)
  await app.signIn(NEWCOMER)
  await app.open(ASSISTANT)
  await expect(app.top.getByText('你好，今天想聊什么？')).toBeVisible()
  // The first load has to settle before the delay is set, so that the delay falls on a request
  // made around the sending. The tab is then left within those five seconds.
  await expect(button('AI Token 2.5万')).toBeVisible()
  await backend.fail('/ai/token/summary', { delayMs: 5000 })
  await input.fill('你好')
  await button('发送消息').click()
  await tab('作品')
  await expect(input).toBeHidden()
  await tab('对话')
  await expect(rows).toHaveText([/你好复制$/, /今天想从哪件事开始？/])
})

test('pictures go out only with a model that takes them, and nothing with one without a price', async ({
  app,
  page,
  backend,
}) => {
  const { button, rows, send, chooseModel } = assistantOn(page)
  await app.signIn(NEWCOMER)
  await app.open(ASSISTANT)
  await expect(app.top.getByText('你好，今天想聊什么？')).toBeVisible()
  await button('添加素材').click()
  await button('上传图片').click()
  await expect(app.toast).toHaveText('当前模型未开启图片上传')
  await page.mouse.click(20, 200)

  await chooseModel('通用对话模型', '智谱 GLM', '图片理解')
  await button('添加素材').click()
  await button('上传图片').click()
  await pickFromGallery(page, '苹果', '花束', '蛋糕')
  // Three pictures are chosen and one is taken away, so two must be in the message. No text is
  // typed, and the row is expected to supply '请分析这张图片。' itself.
  await expect(button('移除素材')).toHaveCount(3)
  await button('移除素材').first().click()
  await button('发送消息').click()
  await expect(rows.first()).toContainText('请分析这张图片。')
  await expect(rows.first().getByRole('img', { name: '查看图片' })).toHaveCount(2)
  await expect(rows.last()).toContainText('不超过十个字。')

  await button('图片理解').click()
  await app.top.getByText('豆包', { exact: true }).click()
  await app.top.getByText('暂不可发送').click()
  await send('你好')
  await expect(app.toast).toHaveText('当前模型未配置 Token 价格')
  // The one call is the message with pictures. The message to the model without a price must be
  // stopped in the app, before it reaches the backend.
  expect(await backend.calls('/ai/chat/message/send-stream')).toHaveLength(1)
})

test('a card follows its work from another conversation, and a failed one is deleted for good', async ({
  app,
  page,
  backend,
}) => {
  const { button, rows, openConversation } = assistantOn(page)
  await app.signIn()
  await app.open('/workbench/task-cards')
  await button('绑定到新对话').click()
  await expect(rows).toHaveCount(3)
  await expect(rows.last()).toContainText(/排队中|生成中/)
  await expect(app.top.getByText('长按可删除失败任务')).toHaveCount(1)
  // Read the key now, while this conversation is still the last one opened. Opening another would
  // change the stored id, and the key would point to the wrong messages.
  const cacheKey = `tvrn:chat:conversation-messages:${await app.getStorage('tvrn:chat:last-conversation')}`

  await openConversation('周末去哪儿')
  await expect(rows).toHaveCount(4)
  await backend.stepTime(30_000)
  const cachedStatus = async () => JSON.parse(String(await app.getStorage(cacheKey))).at(-1).statusText
  // The other conversation is on screen, so the change is looked for in storage: the work must be
  // followed even while its card is hidden.
  await expect.poll(cachedStatus, { timeout: 10_000 }).toBe('已完成')
  await openConversation('创作任务')
  await expect(rows.last()).toContainText('已完成')
  await expect(rows.last().getByRole('img', { name: '查看生成结果' })).toBeVisible()
  await expectAccessible(page)

  // Holding the button down for 700 ms makes this a long press.
  await app.top.getByText('长按可删除失败任务').click({ delay: 700 })
  await expect(app.dialog).toContainText('删除失败任务')
  await app.dialog.getByRole('button', { name: '删除' }).click()
  await expect(app.toast).toHaveText('已删除')
  await app.reload()
  // There were three rows, and the failed one must stay away after a reload too, not just vanish
  // from the screen.
  await expect(rows).toHaveText([/已完成/, /已完成/])

  await button('播放视频').click()
  await app.top.getByRole('dialog', { name: '视频预览' }).getByRole('button', { name: '关闭' }).click()
  await button('再次生成').last().click()
  await expect(app.top.getByRole('textbox').first()).toHaveValue('窗台上的一壶热茶，清晨的光')
})

test('the field grows with its lines, and Enter sends unless an input method is composing', async ({ app, page }) => {
  const { input, rows } = assistantOn(page)
  const height = async () => (await input.boundingBox())?.height ?? 0
  await app.signIn()
  await app.open(ASSISTANT)
  await expect(rows).toHaveCount(4)
  const oneLine = await height()
  await input.fill('第一行')
  await input.press('Shift+Enter')
  expect(await height()).toBeGreaterThan(oneLine)

  // A key pressed during composition is marked either by isComposing or by the key code 229, and
  // both must be ignored. If either sent the message, the second line would be missing from the
  // fifth row below.
  await input.dispatchEvent('keydown', { key: 'Enter', isComposing: true })
  await input.dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  // The tags are typed to check that a message is shown as plain text and not turned into bold
  // type.
  await page.keyboard.insertText('<b>第二行</b>')
  // With much less height, the field must still be wholly visible and the end of the last message
  // must stay above it.
  await page.setViewportSize({ width: 390, height: 460 })
  await expect(input).toBeInViewport({ ratio: 1 })
  await expect(rows.last().getByText('复制')).toBeInViewport()
  await input.press('Enter')
  await expect(rows.nth(4)).toContainText('第一行\n<b>第二行</b>')
  await expect(rows.last().getByText('复制')).toBeInViewport()
})

test('a reply that was left halfway arrives whole, and can be folded and copied', async ({
  app,
  page,
  context,
  backend,
}) => {
  const { button, rows, tab, send, input, chooseModel } = assistantOn(page)
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.signIn(NEWCOMER)
  await app.open(ASSISTANT)
  await chooseModel('通用对话模型', 'DeepSeek', '深度思考')
  // The pauses stretch the reply, so that there is time to leave the tab while it is still
  // thinking.
  await backend.control('nextChatReply', { pauseMs: 200 })
  await send('你好')
  await expect(rows.last()).toContainText(/思考过程.*思考中/)
  await tab('作品')
  await expect(input).toBeHidden()
  // Listening starts before the return to the tab, since the stream may end at any moment and its
  // end would otherwise be missed.
  const streamEnded = page.waitForEvent('requestfinished', request => request.url().endsWith('/send-stream'))
  await tab('对话')
  await streamEnded
  await expect(rows).toHaveText([/你好复制$/, /今天想从哪件事开始？/])
  await expectAccessible(page)

  await button('思考过程 收起').click()
  await expect(app.top.getByText('这是一句问候')).toBeHidden()
  await button('复制').last().click()
  await expect(app.toast).toHaveText('已复制')
  // The copied text begins with the reply's greeting and ends with its question, so the thoughts
  // above it are not copied along.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toMatch(/^你好！.*开始？$/)
})

test("a visitor's message waits through the login", async ({ app, page }) => {
  const { input, rows, send } = assistantOn(page)
  await app.open(ASSISTANT)
  await send('你好')
  await expect(app.toast).toHaveText('请先登录后发送')
  await signInByPassword(app.top)
  // The four rows are the member's earlier messages. The visitor's text is back in the field but
  // has not been sent, or there would be more rows.
  await expect(rows).toHaveCount(4)
  await expect(input).toHaveValue('你好')
})

test('thoughts that are unfolded at the end are read from their beginning', async ({ app, backend }) => {
  // 400 repeats of four characters make 1,600, far more than fits on the screen. The answer is
  // given up to nine times, so that repeated loads get it too.
  const data = [{ id: 1, type: 'assistant', content: '好的。', reasoningContent: '想一想。'.repeat(400) }]
  await app.signIn()
  await backend.fail('/ai/chat/message/list', { answer: { code: 0, data }, times: 9 })
  await app.open(ASSISTANT)
  const fold = app.top.getByRole('button', { name: '思考过程' })
  await fold.click()
  await expect(fold).toContainText('展开')
  await fold.click()
  await expect(fold).toContainText('收起')
  // The button stands at the head of the thoughts. If the list stayed at its end while they
  // unfolded, it would be pushed out of view.
  await expect(fold).toBeInViewport()
})

test('a conversation of 2,000 messages opens at its end, and older ones come without moving what is read', async ({
  app,
  backend,
  page,
}) => {
  const { rows, input } = assistantOn(page)
  // Members and assistant take turns, and the text grows from 0 to 39 repeats before starting
  // over. The rows thus differ in height, so a wrong guess at the height of older rows would show
  // as a jump.
  const data = Array.from({ length: 2000 }, (_, at) => ({
    id: at + 1,
    type: at % 2 ? 'assistant' : 'user',
    content: `第${at + 1}条。${'算力'.repeat(at % 40)}`,
  }))
  await app.signIn()
  await backend.fail('/ai/chat/message/list', { answer: { code: 0, data }, times: 9 })
  await app.open(ASSISTANT)
  await expect(rows.last()).toContainText('第2000条')
  await expect(rows.last()).toBeInViewport()
  // Fewer than 100 of the 2,000 rows may be in the document at first.
  expect(await rows.count()).toBeLessThan(100)

  await page.mouse.move(200, 400)
  const jumps = await rows.last().evaluate(async row => {
    const scroller = row.parentElement?.parentElement as HTMLElement
    const jumps: number[] = []
    for (let step = 0; step < 60; step++) {
      scroller.scrollTop -= 300
      // The row under a fixed point is measured after the scroll and again 50 ms later. The scroll
      // itself is thus left out, and what remains is movement caused by rows arriving above: a row
      // at 120 that ends at 150 is a jump of 30.
      const seen = document.elementFromPoint(200, 400)?.closest('article')
      const before = seen?.getBoundingClientRect().top ?? 0
      await new Promise(resolve => setTimeout(resolve, 50))
      jumps.push(Math.round((seen?.getBoundingClientRect().top ?? 0) - before))
    }
    return jumps.filter(Boolean)
  })
  expect(jumps).toEqual([])
  // Proves that older rows did arrive during the 60 steps; without them the empty list of jumps
  // would mean nothing.
  expect(await rows.count()).toBeGreaterThan(100)

  await input.fill('你好')
  await input.press('Enter')
  await expect(rows.last()).toContainText('今天想从哪件事开始？')
  await expect(rows.last()).toBeInViewport()
})
