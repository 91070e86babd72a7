import { afterEach, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { navigateTo } from '@/kit/pages'
import { useUserStore } from '@/tamsel/stores/user'
import { fromPhone } from './choosing'
import { type CreationDraft, loadCreationEntry } from './entry'
import { loadFinishedAssets } from './library'
import { setDialogueAudios, setDialogueImages } from './media-lists'
import type { CreationQuery } from './query-text'
import { createCreation } from './use-creation'
import { useCreationLogin } from './use-creation-login'

const backend = useStandIn()
const phone = useSimulatedPhone()

// The waits between a task's asks pass on the backend's clock alone.
vi.mock('@/tamsel/helper/async', async original => ({
  ...(await original()),
  sleep: (ms: number) => backend.stepTime(ms),
}))

vi.mock('@/kit/media/recordings', () => ({ chooseAudio: async () => ({ path: 'chosen.mp3' }) }))
vi.mock('./upload', async original => ({ ...(await original()), uploadAndRemove: async () => 'new.mp3' }))

vi.mock('@/kit/pages', async original => ({ ...(await original()), navigateTo: vi.fn(async () => {}) }))

afterEach(() => {
  for (const question of messages.questions) question.dismiss()
})

const SUBMIT = '/ai/order/capability/submit'
const ESTIMATE = '/ai/order/capability/estimate'
const REPORT = '/member/wx-shop-task/aigc-result'

async function open(query: CreationQuery, memberId?: number, draft?: CreationDraft) {
  await backend.signIn(memberId)
  const entry = await loadCreationEntry(query, draft)
  const creation = inPage(() => createCreation(entry), undefined, undefined, draft).result
  await backend.settled()
  async function buy() {
    await creation.submission.onSubmitTap()
    await creation.submission.onConfirmGenerate()
  }
  return { ...creation, buy, price: () => creation.estimate.priceLabel.value.originalText }
}

/** As a login does whose answer names no member. */
async function signInUnnamed() {
  const { accessToken, refreshToken } = await backend.openSession()
  useUserStore().setToken(accessToken, refreshToken)
}

/** Presses the button of the dialog that shows, and says what it read. */
async function confirmDialog() {
  const [dialog] = messages.questions
  if (dialog?.kind !== 'modal') throw new Error('No dialog shows')
  dialog.confirm('')
  await backend.settled()
  return dialog.options.title
}

it('scales the price at once, and lets no older answer overwrite it', async () => {
  const { estimate, price } = await open({ feature: 'image' })
  await estimate.settleEstimate()
  await backend.fail(ESTIMATE, { delayMs: 50 })
  const settled = estimate.settleEstimate()
  estimate.setImageCount(3)
  expect(price()).toBe('37.50算力')
  await settled
  expect(price()).toBe('37.50算力')
})

it.each([
  ['image', { resolution: '4k' }],
  ['video', { duration: '15s' }],
  ['shortVideo', { duration: '15s' }],
])('prices a %s anew when %j is chosen', async (feature, choice) => {
  const { fill, estimate, price } = await open({ feature })
  await estimate.settleEstimate()
  const before = price()
  fill(choice)
  await vi.waitFor(() => expect(price()).not.toBe(before), 5000)
})

it('opens no confirmation without a price, and orders only with the compute for it, which may be the last', async () => {
  const { fill, buy, estimate, submission } = await open({ feature: 'image' }, 10002)
  fill({ prompt: '海' })
  await backend.fail(ESTIMATE, { status: 0, times: 99 })
  await submission.onSubmitTap()
  expect([backend.toast(), submission.confirmVisible.value]).toEqual(['价格试算失败，请稍后重试', false])

  await backend.mend()
  estimate.setImageCount(4)
  await buy()
  expect([backend.toast(), await backend.calls(SUBMIT)]).toEqual(['算力余额不足，请返回Voltara补充算力', []])

  await backend.control('assets', { memberId: 10002, compute: estimate.estimatedCompute.value })
  await buy()
  expect(backend.toast()).toBe('任务已提交')
})

it('asks for no confirmation once the session has ended, and finds the balance after the next login', async () => {
  const { fill, submission } = await open({ feature: 'image' })
  fill({ prompt: '海' })
  await backend.expireTokens(true)
  await submission.onSubmitTap()
  expect(submission.confirmVisible.value).toBe(false)

  await backend.signIn()
  await submission.onSubmitTap()
  expect([submission.confirmVisible.value, submission.isBalanceEnough.value]).toEqual([true, true])
})

it.each([
  ['picture', ['one.png', 'one.png'], ['one.mp3', 'two.mp3']],
  ['sound', ['one.png', 'two.png'], ['one.mp3', 'one.mp3']],
])('charges a dialogue pair once, however often the next one, with the same %s, fails', async (_, images, audios) => {
  const { form, buy, price, estimate, submission } = await open({ capabilityCode: 'digital-human-dialogue' })
  setDialogueImages(form, images)
  setDialogueAudios(form, audios)
  form.voiceConsentAccepted = true
  await estimate.settleEstimate()
  expect(price()).toBe('90.00算力')

  await backend.fail(SUBMIT, { delayMs: 1 })
  await backend.fail(SUBMIT, { answer: { code: 1041000001, msg: '通道维护中' } })
  await buy()
  expect(messages.questions).toMatchObject([
    { options: { title: '已提交1个任务', content: '第2个任务未提交：通道维护中' } },
  ])
  expect(form).toMatchObject({ images: images.slice(1), audios: audios.slice(1) })

  await submission.onSubmitTap()
  expect(price()).toBe('45.00算力')
  await submission.onConfirmGenerate()
  expect(backend.toast()).toBe('任务已提交')
  await buy()
  const sent = (await backend.calls(SUBMIT)).map(({ body }) => body)
  expect(sent).toMatchObject([0, 1, 1].map(at => ({ inputs: { image: images[at], audio: audios[at] } })))
})

it('keeps only the dialogue pair in the form that has yet to be ordered', async () => {
  const { form, buy, estimate } = await open({ capabilityCode: 'digital-human-dialogue' })
  setDialogueImages(form, ['one.png', 'two.png', 'three.png'])
  setDialogueAudios(form, ['one.mp3', 'two.mp3', 'three.mp3'])
  form.voiceConsentAccepted = true
  await estimate.settleEstimate()
  // The third order is refused.
  for (const fault of [{}, {}, { answer: { code: 1041000001 } }]) await backend.fail(SUBMIT, fault)
  await buy()
  expect(form).toMatchObject({ images: ['three.png'], audios: ['three.mp3'] })
})

it.each([
  ['a named', backend.signIn],
  ['an unnamed', signInUnnamed],
])('orders no further dialogue pair of %s buyer at the expense of the next member', async (_, signIn) => {
  const { form, submission } = await open({ capabilityCode: 'digital-human-dialogue' })
  await signIn()
  setDialogueImages(form, ['one.png', 'two.png'])
  setDialogueAudios(form, ['one.mp3', 'two.mp3'])
  form.voiceConsentAccepted = true
  await submission.onSubmitTap()
  await backend.fail(SUBMIT, { delayMs: 500 })
  const ordered = submission.onConfirmGenerate()
  await vi.waitFor(async () => expect(await backend.calls(SUBMIT)).toHaveLength(1))
  await backend.signIn(10005)
  await ordered
  expect([backend.toast(), messages.questions, await backend.calls(SUBMIT)]).toMatchObject([undefined, [], [{}]])
})

it.each([
  ['only their record names', {}],
  ['nothing names', { answer: { code: 0, data: { energyAssets: { computeAvailable: 100 } } }, times: 99 }],
])('tells a member whom %s that their order was placed', async (_, fault) => {
  const { submission } = await open(PICTURE)
  await signInUnnamed()
  await backend.fail('/member/user/get', fault)
  await submission.onSubmitTap()
  await backend.fail(SUBMIT, { delayMs: 100 })
  const ordered = submission.onConfirmGenerate()
  await useUserStore().getInfo()
  await ordered
  expect([backend.toast(), submission.isSubmitted.value]).toEqual(['任务已提交', true])
})

it('says nothing of an upload that fails under another page', async () => {
  await backend.signIn()
  const { result: login, cover } = inPage(() => useCreationLogin({ query: {}, currentFeature: 'image' }))
  await fromPhone(login, async () => {
    cover()
    throw new Error('上传失败')
  })
  expect(backend.toast()).toBeUndefined()
})

it('keeps prompt and pictures when the model changes, and a draft when its model is chosen', async () => {
  const query = { feature: 'image', refill: '1' }
  expect((await open(query, undefined, { feature: 'meme', prompt: '别人的' })).form.prompt).toBe('')

  const draft = { model: '精细画质', prompt: '海', images: ['a.png'], imageCount: 3 }
  const { form, rules, selectModelOption } = await open(query, undefined, draft)
  expect([rules.value.selectedRoute.id, form.imageCount]).toEqual([102, 3])
  selectModelOption('route-101')
  expect(form).toMatchObject({ prompt: '海', images: ['a.png'], imageCount: 1 })
})

it('fills the form with the product that the shop has launched the app for', async () => {
  phone.script('getEnterOptions', { throws: 'not ready' })
  phone.set('launchOptions', {
    referrerInfo: { extraData: { from: 'wxShopProduct', genType: 'video', productId: 88001 } },
  })
  expect((await open({})).form).toMatchObject({
    prompt:
      '帮我为商品「可视空气炸锅 5L」生成一条带货短视频文案，卖点：少油更酥脆，可视窗口不用翻面，有节奏感，结尾引导下单，文案末尾保留购买/推广引导',
    image: expect.stringContaining('airfryer-1'),
  })
})

const taskQuery = (handoffToken: string, more = {}) => ({ source: 'posterTask', handoffToken, ...more })

it("buys a task's video once, though reporting it fails at first", async () => {
  const query = taskQuery('video-task', { taskType: 'VIDEO_ACCOUNT', returnAppId: 'wx-stranger' })
  const { buy, submission } = await open(query)
  await backend.fail(REPORT, { status: 500 })
  await buy()
  expect(messages.questions).toEqual([])

  await submission.onSubmitTap()
  expect(await confirmDialog()).toBe('任务视频已生成')
  expect(await backend.calls('/ai/order/video/generate')).toHaveLength(1)
  expect((await backend.calls(REPORT)).at(-1)?.body).toMatchObject({
    aiOrderId: expect.any(Number),
    videoUrl: expect.stringContaining('.mp4'),
  })
  expect(phone.calls('openMiniProgram')).toEqual([
    { appId: 'wx00000000pelvanto', path: '/pages/active/video-task/detail?id=302', envVersion: 'trial' },
  ])
})

it('reports a video as still generating after three failed asks, and then leads to it', async () => {
  const { buy, submission } = await open(taskQuery('video-task', { taskType: 'VIDEO_ACCOUNT' }))
  await backend.fail('/ai/order/get-by-task-id', { status: 0, times: 99 })
  await buy()
  expect([await confirmDialog(), (await backend.calls('/ai/order/get-by-task-id')).length]).toEqual(['任务已提交', 3])

  // Another tap buys no second one.
  await submission.onSubmitTap()
  expect(navigateTo).toHaveBeenCalledWith(expect.stringContaining('/pages/work-detail/index?id='), expect.anything())
  await backend.mend()
  await backend.stepTime(20_000)
  await submission.onSubmitTap()
  expect(await confirmDialog()).toBe('任务视频已生成')
  expect(await backend.calls('/ai/order/video/generate')).toHaveLength(1)
})

it("buys a task's late pictures once, too", async () => {
  const { buy, submission } = await open(taskQuery('picture-task'))
  await backend.fail('/member/wx-shop-task/ai-handoff/get', { status: 0, times: 7 })
  await buy()
  expect(await confirmDialog()).toBe('任务已提交')
  await submission.onSubmitTap()
  expect(navigateTo).toHaveBeenLastCalledWith('/pages/ai-works/index', expect.anything())
  await submission.onSubmitTap()
  expect(await confirmDialog()).toBe('任务图文已生成')
  expect(await backend.calls('/member/wx-shop-task/aigc-generate')).toHaveLength(1)
})

it('buys no second video for a task that is being made from another phone, until that is given up', async () => {
  const task = { enrollId: 1, taskId: 2, taskType: 'VIDEO_ACCOUNT' }
  const query = taskQuery('shared-task', { taskType: 'VIDEO_ACCOUNT' })
  const answerTask = (aigcStatus?: number) =>
    backend.fail('/member/wx-shop-task/ai-handoff/get', { answer: { code: 0, data: { ...task, aigcStatus } } })
  await answerTask(10)
  const { submission } = await open(query)
  expect(await confirmDialog()).toBe('任务已提交')
  await answerTask(10)
  await submission.onSubmitTap()
  expect([submission.confirmVisible.value, await backend.calls('/ai/order/video/generate')]).toEqual([false, []])
  expect(navigateTo).toHaveBeenLastCalledWith('/pages/ai-works/index', expect.anything())

  await answerTask()
  const later = await open(query)
  await later.submission.onSubmitTap()
  expect(later.submission.confirmVisible.value).toBe(true)
})

it('lets a task have another video when its late one has been deleted', async () => {
  const { buy, submission } = await open(taskQuery('video-task', { taskType: 'VIDEO_ACCOUNT' }))
  await backend.fail('/ai/order/get-by-task-id', { status: 0, times: 3 })
  await buy()
  expect(await confirmDialog()).toBe('任务已提交')
  await backend.fail('/ai/order/get-by-task-id', { answer: { code: 1040002001, msg: '作品不存在' } })
  await submission.onSubmitTap()
  expect(await confirmDialog()).toBe('生成失败')
  await submission.onSubmitTap()
  expect(submission.confirmVisible.value).toBe(true)
})

it.each([
  ['finished-task', '任务图文已生成', '贴图号任务素材已生成，请返回任务详情继续发布'],
  ['expired-task', '任务信息已失效', '任务提示词缺失，请返回任务详情重新进入'],
])('generates nothing for a %s, and leads back to the calling mini program', async (token, title, refusal) => {
  phone.set('platform', 'WechatMiniProgram')
  const { submission } = await open(taskQuery(token))
  expect(await confirmDialog()).toBe(title)
  expect(phone.calls('returnToMiniProgram')).toMatchObject([{ source: 'posterTask' }])
  await submission.onSubmitTap()
  expect(backend.toast()).toBe(refusal)
})

it.each(['picture-task', 'video-task'])('says that the material of a %s could not be made', async token => {
  const { fill, buy } = await open(taskQuery(token, token === 'video-task' && { taskType: 'VIDEO_ACCOUNT' }))
  fill({ prompt: '违禁的画面' })
  await buy()
  expect(messages.questions).toMatchObject([{ options: { title: '生成失败', content: '内容安全校验未通过' } }])
})

it("makes a task's next video only from the picture that has taken the former one's place", async () => {
  const { fill, buy } = await open(VIDEO_TASK)
  for (const image of ['refused.png', 'new.png']) {
    fill({ image, prompt: '违禁的画面' })
    await buy()
  }
  const orders = await backend.calls('/ai/order/video/generate')
  expect(orders.at(-1)?.body).toMatchObject({ image: 'new.png', imageUrls: ['new.png'] })
})

it("orders a task's video as it was confirmed, whatever is chosen next", async () => {
  const { fill, submission } = await open(VIDEO_TASK)
  fill({ duration: '4s' })
  await submission.onSubmitTap()
  const ordered = submission.onConfirmGenerate()
  fill({ duration: '15s' })
  await ordered
  expect(await backend.calls('/ai/order/video/generate')).toMatchObject([{ body: { duration: '4' } }])
})

it("orders a task's video for nobody but the member who confirmed it", async () => {
  const { submission } = await open(VIDEO_TASK)
  await submission.onSubmitTap()
  const ordered = submission.onConfirmGenerate()
  useUserStore().$patch({ memberId: 10003 })
  await ordered
  expect(await backend.calls('/ai/order/video/generate')).toEqual([])
})

it('lets go of a sound when it is to come from elsewhere', async () => {
  const { form, recordings } = await open({ feature: 'realPersonSinging' })
  recordings.pickVoiceAsset({ id: 7102, audioUrl: 'voice.mp3' })
  recordings.switchAudioSource('upload')
  expect(form).toMatchObject({ audio: '', audioAssetId: '' })
})

it('sends an uploaded sound without the number of the finished one before it', async () => {
  const { fill, form, recordings } = await open({ feature: 'digital' })
  fill({ voiceConsentAccepted: true, audioSource: 'library', audio: 'old.mp3', audioAssetId: 'order-7-audio' })
  const choice = recordings.chooseCreationAudio()
  const [sheet] = messages.questions
  if (sheet?.kind === 'sheet') sheet.choose(sheet.itemList.indexOf('从本地上传'))
  await choice
  expect(form).toMatchObject({ audioSource: 'upload', audio: 'new.mp3', audioAssetId: '' })
})

it('puts a picture into the slot that it was chosen for', async () => {
  const { form, pictures } = await open({ feature: 'xhsOneclick' })
  const choice = pictures.chooseImageSource({ mode: 'slot', slot: 1 })
  messages.questions[0]?.dismiss()
  await choice
  pictures.place(['style.png'])
  expect(form.images.slice(0, 2)).toEqual(['', 'style.png'])
})

it('offers only videos where a video is to be reused', async () => {
  await backend.signIn()
  const videos = await loadFinishedAssets('video')
  expect(new Set(videos.map(({ mediaUrl }) => mediaUrl.slice(-4)))).toEqual(new Set(['.mp4']))
})

const PICTURE = { feature: 'image', prompt: '海' }
const VIDEO_TASK = taskQuery('video-task', { taskType: 'VIDEO_ACCOUNT' })
const LOST = '未收到提交结果'

it.each([
  [PICTURE, SUBMIT, { drop: true }, LOST],
  [PICTURE, SUBMIT, { status: 504 }, LOST],
  [PICTURE, SUBMIT, { answer: { code: 500, msg: '系统异常' } }, LOST],
  [PICTURE, SUBMIT, { answer: { code: 0 } }, '生成失败：未返回任务编号'],
  [{ feature: 'meme', prompt: '猫' }, '/ai/order/nano-banana2/generate', { drop: true }, LOST],
  [taskQuery('picture-task'), '/member/wx-shop-task/aigc-generate', { drop: true }, LOST],
  [VIDEO_TASK, '/ai/order/video/generate', { drop: true }, LOST],
])('points to the works when an order may have been placed: %j at %s, %j', async (query, path, fault, title) => {
  const { buy } = await open(query)
  await backend.fail(path, fault)
  await buy()
  expect(messages.questions).toMatchObject([{ options: { title, content: expect.stringContaining('“作品”') } }])
  expect(messages.toast).toBeUndefined()
})

it('orders a video whose quality cannot be chosen at the one that was priced', async () => {
  const { buy } = await open({ feature: 'shortVideo', prompt: '海' })
  await buy()
  expect(await backend.calls('/ai/order/video/generate')).toMatchObject([{ body: { resolution: '720p' } }])
})

it("only toasts the backend's own no, after which a retry is safe", async () => {
  const { buy } = await open(PICTURE)
  await backend.fail(SUBMIT, { answer: { code: 1041000001, msg: '通道维护中' } })
  await buy()
  expect([backend.toast(), messages.questions]).toEqual(['通道维护中', []])
})

it('confirms the price of the form as it stands, though it changed while the balance was read', async () => {
  const { estimate, fill, price, submission } = await open(PICTURE)
  watch(submission.computeBalance, () => fill({ imageCount: 2 }), { flush: 'sync' })
  await submission.onSubmitTap()
  expect([submission.confirmVisible.value, estimate.estimating.value, price()]).toEqual([true, false, '25.00算力'])
})

it('orders no form that has lost an input on the way to the confirmation', async () => {
  const { fill, submission } = await open({ feature: 'xhsOneclick' })
  fill({ images: ['product.png', 'style.png'] })
  const opened = submission.onSubmitTap()
  fill({ images: ['', 'style.png'] })
  await opened
  await submission.onConfirmGenerate()
  expect([backend.toast(), await backend.calls(SUBMIT)]).toEqual(['请上传上传参考图', []])
})

it('orders although the access token has run out while the form was being filled', async () => {
  const { buy } = await open(PICTURE)
  await backend.expireTokens()
  await buy()
  expect(backend.toast()).toBe('任务已提交')
})

it("takes no other feature's order for the report of a task's video", async () => {
  const first = await open(VIDEO_TASK)
  await backend.fail(REPORT, { status: 0 })
  await first.buy()
  await (await open({ ...VIDEO_TASK, feature: 'image' })).submission.onSubmitTap()
  expect([backend.toast(), await backend.calls(SUBMIT)]).toEqual(['请使用一句话创作视频生成视频号任务素材', []])
  await first.submission.onSubmitTap()
  expect(await confirmDialog()).toBe('任务视频已生成')
})

it('asks for no further pairs when it could order only the first', async () => {
  await backend.fail('/ai/order/capability/detail', { status: 0, times: 99 })
  const { rules } = await open({ capabilityCode: 'digital-human-dialogue' })
  expect(rules.value).toMatchObject({ isDialogueFeature: false, activeFields: ['image', 'audio', 'prompt'] })
})
