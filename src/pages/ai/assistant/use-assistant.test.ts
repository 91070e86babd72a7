import { afterEach, describe, expect, test, vi } from 'vitest'
import { answerDialog } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { type AiChatModel, ChatApi } from '@/biz/api/chat'
import { chooseImage } from '@/kit/media'
import { messages } from '@/kit/messages/state'
import { getStorage, setStorage } from '@/kit/storage'
import { uploadFile } from '@/tamsel/api/infra/file'
import { useUserStore } from '@/tamsel/stores/user'
import { bindTaskToConversation, readChatCache, rememberLastConversation } from './cache'
import { EMPTY_REPLY } from './messages'
import { useAssistant } from './use-assistant'

// Vitest lifts these mocks above the imports, so useAssistant gets them too. The rest of the
// module stays real, and unless a test says otherwise the chooser returns no picture.
vi.mock('@/kit/media', async original => ({
  ...(await original()),
  chooseImage: vi.fn(async () => ({ tempFilePaths: [] })),
}))

vi.mock('@/tamsel/api/infra/file', async original => ({ ...(await original()), uploadFile: vi.fn() }))

const backend = useStandIn()

/**
 * Ends a plain visit with one conversation and 25,000 tokens, which the test of the next member
 * relies on.
 */
const NEWCOMER = 10002
const [TEAPOT, DRILLS, ON_WITHDRAWN_MODEL] = [51006, 51002, 51001]
const [FIRST_MODEL, REASONING_MODEL, PICTURE_MODEL] = [501, 503, 505]
const [STREAM, MESSAGES] = ['/ai/chat/message/send-stream', '/ai/chat/message/list']
const FAILED_WORK = 10001995
const CONVERSATIONS = '/ai/chat/conversation/list'
const BALANCE = '/ai/token/summary'
const REFUSAL = { code: 1040003001, msg: '对话正在使用' }
/**
 * Needs both the first and the last words of the reply, so a reply that is still growing does not
 * match.
 */
const GREETING = expect.stringMatching(/^你好！.*开始？$/)

afterEach(() => {
  for (const question of messages.questions) question.dismiss()
})

/**
 * Replies come without waiting unless the test's own course, spread last, sets other times.
 */
const nextReply = (course = {}) => backend.control('nextChatReply', { thinkMs: 0, pauseMs: 0, ...course })

async function visit() {
  const { result: assistant, ...page } = inPage(useAssistant, '/pages/ai/index')
  // Waits for the loads of the page to end. Tests that act during those loads mount the page with
  // inPage themselves.
  await backend.settled()
  return {
    ...assistant,
    ...page,
    // Reads the transcript at each call, so it can be destructured from the visit and still shows
    // later messages.
    texts: () => assistant.transcript.messages.value.map(({ content }) => content),
    // The course must reach the backend before the message does. The promise lasts as long as the
    // send, so a test that acts during a reply keeps it and awaits it later.
    async say(text: string, course = {}) {
      await nextReply(course)
      assistant.draft.text = text
      await assistant.sendAssistantMessage()
    },
  }
}

async function visitAs(memberId?: number) {
  await backend.signIn(memberId)
  return visit()
}

describe('sending', () => {
  test('on a second visit leaves the first messages alone', async () => {
    const first = await visitAs(NEWCOMER)
    await first.say('你好')
    first.close()
    const second = await visit()
    // Taken after the second page has loaded and before it sends. A new exchange that reused the
    // localId of an old message would push that message out, as withRunningReply drops listed
    // messages that share one with the running exchange.
    const before = readChatCache(second.transcript.conversationId.value)
    await second.say('你好')
    expect(second.texts()).toEqual(['你好', GREETING, '你好', GREETING])
    expect(readChatCache(second.transcript.conversationId.value).slice(0, 2)).toEqual(before)
  })

  test('a reply that ends after its page has closed leaves them alone too', async () => {
    const first = await visitAs(NEWCOMER)
    const id = first.transcript.conversationId.value
    await first.say('你好')
    first.close()
    const second = await visit()
    // The 200 ms leave time to close the page between the question and the first word. Awaiting
    // the send afterwards lets the reply finish without a page.
    const sent = second.say('你好呀', { thinkMs: 200 })
    await vi.waitFor(() => expect(second.texts()).toHaveLength(4), { interval: 5 })
    second.close()
    await sent
    expect(readChatCache(id).map(({ content }) => content)).toEqual(['你好', GREETING, '你好呀', expect.any(String)])
  })

  test('twice while the conversation is being created sends once', async () => {
    // The creation during the visit fails, so there is no conversation yet and both sends arrive
    // while one is being made.
    await backend.fail('/ai/chat/conversation/create')
    const { draft, sendAssistantMessage, texts } = await visitAs(NEWCOMER)
    await nextReply()
    draft.text = '你好'
    await Promise.all([sendAssistantMessage(), sendAssistantMessage()])
    expect(await backend.calls(STREAM)).toHaveLength(1)
    expect(texts()).toEqual(['你好', GREETING])
  })

  test.each([
    ['failing', '模型服务繁忙，请稍后重试'],
    ['refused', '内容安全校验未通过'],
    ['cut', '网络错误，请检查网络连接'],
  ])('a %s reply says why, in its bubble and in the cache', async (kind, reason) => {
    const { say, texts, transcript, sending } = await visitAs(NEWCOMER)
    await say('你好', { kind })
    // The reason replaces the reply in its bubble, shows as a toast, and leaves the page ready to
    // send again.
    expect([...texts(), backend.toast(), sending.value]).toEqual(['你好', reason, reason, false])
    expect(readChatCache(transcript.conversationId.value).at(-1)?.content).toBe(reason)
  })

  test('a reply without a frame says so, once', async () => {
    const { say, texts } = await visitAs(NEWCOMER)
    await say('你好', { kind: 'empty' })
    expect(texts()).toEqual(['你好', EMPTY_REPLY])
  })

  test('a complete reply stays when only the reload fails', async () => {
    const { say, texts } = await visitAs(NEWCOMER)
    // Set after the visit, so it hits the reload that follows the reply and not the first load.
    await backend.fail(MESSAGES)
    await say('你好')
    expect(texts()).toEqual(['你好', GREETING])
  })

  test('counts the tokens that were bought a moment ago', async () => {
    await backend.control('aiTokens', { memberId: NEWCOMER, balance: 0 })
    const { say, texts, balance } = await visitAs(NEWCOMER)
    expect(balance.data).toBe(0)
    // The page still holds the 0 it read on arrival, so the message goes out only if the balance
    // is read again before refusing.
    await backend.control('aiTokens', { memberId: NEWCOMER, balance: 25_000 })
    await say('你好')
    expect(texts()).toEqual(['你好', GREETING])
  })

  // Two characters make 1 token of input, and the reply may take 4096: (1 × 2 + 4096 × 8) /
  // 1,000,000 = 0.03277 compute, rounded up to 33 tokens. A balance equal to the cost is enough.
  test.each([
    [33, 1],
    [32, 0],
  ])('a message that may cost 33 tokens with %i of them goes out %i times', async (balance, times) => {
    await backend.control('aiTokens', { memberId: NEWCOMER, balance })
    const { say } = await visitAs(NEWCOMER)
    await say('你好')
    expect(await backend.calls(STREAM)).toHaveLength(times)
  })

  test('goes by the last balance when the new one cannot be read, and never takes none for 0', async () => {
    // Every read fails from the first load on, so no balance is known. The message is held back
    // with its text kept, and the toast speaks of the failed read rather than of missing tokens.
    await backend.fail(BALANCE, { status: 500, times: 99 })
    const { say, draft, texts, balance } = await visitAs(NEWCOMER)
    await say('你好')
    expect([backend.toast(), draft.text, texts()]).toEqual(['AI Token 余额读取失败，请重试', '你好', []])

    await backend.mend()
    await balance.reload()
    // This time a balance was read before the failure, and that one lets the message out.
    await backend.fail(BALANCE, { status: 500 })
    await say('你好')
    expect(texts()).toEqual(['你好', GREETING])
  })

  test('goes out at once, whether the tab is left or the balance hangs', async () => {
    const first = await visitAs(NEWCOMER)
    await backend.fail(BALANCE, { delayMs: 500 })
    await nextReply()
    first.draft.text = '你好'
    void first.sendAssistantMessage()
    // One microtask is all the send gets before its page closes. It must have put its exchange
    // among the running replies by then, without waiting for the balance that takes 500 ms.
    await Promise.resolve()
    first.close()
    expect((await visit()).texts()).toEqual(['你好', GREETING])
  })

  test('stands in the entry again when its session had ended', async () => {
    const { say, draft } = await visitAs()
    // The page has loaded with a valid session, so it is the send that meets the expired one.
    await backend.expireTokens(true)
    await say('你好')
    expect(draft.text).toBe('你好')
  })

  test('costs no other member anything who signs in before it can go out', async () => {
    // With 0 tokens the send has to ask for the balance again, and the delay below holds it there
    // while the member changes.
    await backend.control('aiTokens', { memberId: NEWCOMER, balance: 0 })
    const { draft, sendAssistantMessage, balance } = await visitAs(NEWCOMER)
    await backend.fail(BALANCE, { delayMs: 300 })
    draft.text = '你好'
    const sent = sendAssistantMessage()
    // The second balance call is the one made by the send. Signing in earlier would not catch it
    // midway.
    await vi.waitFor(async () => expect(await backend.calls(BALANCE)).toHaveLength(2), { interval: 5 })
    await backend.signIn()
    await vi.waitFor(() => expect(balance.data).toBeGreaterThan(0), { interval: 5 })
    await sent
    // The tokens of the new member must not let the old message through, nor may a question about
    // it appear before them.
    expect([await backend.calls(STREAM), messages.questions]).toEqual([[], []])
  })

  test('stands in the entry again when its page was left before it could go out', async () => {
    await backend.signIn(NEWCOMER)
    // Holds back the conversations while the models arrive, so the message is sent with a model
    // but without a conversation to go to.
    await backend.fail(CONVERSATIONS, { delayMs: 100 })
    const { result: first, close } = inPage(useAssistant, '/pages/ai/index')
    await vi.waitFor(() => expect(first.choice.offered).not.toEqual([]), { interval: 5 })
    first.draft.text = '你好'
    const sent = first.sendAssistantMessage()
    close()
    await sent
    expect([(await visit()).draft.text, await backend.calls(STREAM)]).toEqual(['你好', []])
  })

  // The first row leaves while the reply is still empty, the second while its pieces are coming
  // in.
  test.each([
    ['the first word', { thinkMs: 300 }, ''],
    ['the end', { pauseMs: 40 }, expect.stringMatching(/^你好！/)],
  ])('a reply that was left before %s is met again as it grows', async (_moment, course, soFar) => {
    const first = await visitAs(NEWCOMER)
    const sent = first.say('你好', course)
    await vi.waitFor(() => expect(first.texts()).toEqual(['你好', soFar]), { interval: 5 })
    first.close()
    const second = await visit()
    // The second page did not send anything, yet it shows the exchange and counts as sending,
    // because running replies are kept by conversation and not by page.
    expect([second.texts(), second.sending.value]).toEqual([['你好', soFar], true])
    await sent
    await backend.settled()
    expect([second.texts(), second.sending.value]).toEqual([['你好', GREETING], false])
  })

  test('a reply that fails after its page was left says so in its place only', async () => {
    const first = await visitAs(NEWCOMER)
    const sent = first.say('你好', { kind: 'failing', thinkMs: 50 })
    await vi.waitFor(() => expect(first.texts()).toHaveLength(2), { interval: 5 })
    first.close()
    await sent
    // The reason belongs in the bubble; a toast would appear on whatever page is open by then.
    expect(backend.toast()).toBeUndefined()
  })

  test('outdates a load that is under way', async () => {
    const { say, transcript } = await visitAs(NEWCOMER)
    // The load answers after 60 ms, while the reply is still thinking for 200 ms. Its older list
    // must not replace the new exchange.
    await backend.fail(MESSAGES, { delayMs: 60 })
    const loading = transcript.load()
    const sent = say('你好', { thinkMs: 200 })
    await loading
    expect(transcript.messages.value).toMatchObject([{ content: '你好' }, { loading: true }])
    await sent
  })

  test('caches what has come when the page hides, and the rest after it has closed', async () => {
    const { say, texts, transcript, cover, close } = await visitAs(NEWCOMER)
    const id = transcript.conversationId.value
    const cachedReply = () => readChatCache(id)[1]?.content
    const sent = say('你好', { pauseMs: 20 })
    await vi.waitFor(() => expect(texts()[1]).toBeTruthy(), { interval: 5 })
    cover()
    // Nothing is awaited between hiding the page and this comparison, so no further piece can slip
    // in between.
    expect(cachedReply()).toBe(texts()[1])
    close()
    await sent
    expect(cachedReply()).toEqual(GREETING)
  })

  test.each([
    ['video', '对话仅支持文字和模型允许的图片'],
    ['image', '当前模型未开启图片上传，请切换支持图片的模型'],
  ] as const)('refuses a pending %s', async (type, refusal) => {
    const { say, draft, texts } = await visitAs(NEWCOMER)
    // Put in directly, past the chooser, so the check at sending has to catch it.
    draft.attachments.push({ type, url: 'a', name: 'a' })
    await say('你好')
    expect([backend.toast(), draft.text, texts()]).toEqual([refusal, '你好', []])
  })

  test('is given no more pictures than its model takes', async () => {
    const { choice, draft } = await visitAs(NEWCOMER)
    choice.select(choice.offeredWith(PICTURE_MODEL) as AiChatModel)
    draft.attachments.push({ type: 'image', url: 'a', name: 'a' })
    await draft.chooseChatImages(() => {})
    // One picture is attached and three more are asked for, so this model takes four.
    expect(chooseImage).toHaveBeenCalledWith(expect.objectContaining({ count: 3 }))
  })

  test('leaves out a picture that is still being uploaded when the next member comes', async () => {
    const { choice, draft } = await visitAs()
    choice.select(choice.offeredWith(PICTURE_MODEL) as AiChatModel)
    let finishUpload = (_answer: object) => {}
    // Takes the resolver out of the promise, so the test decides when the first upload ends.
    vi.mocked(uploadFile).mockReturnValueOnce(new Promise(resolve => (finishUpload = resolve as typeof finishUpload)))
    vi.mocked(chooseImage).mockResolvedValueOnce({ tempFilePaths: ['a.png', 'b.png'], tempFiles: [] })
    const upload = draft.chooseChatImages(() => {})
    await vi.waitFor(() => expect(uploadFile).toHaveBeenCalledOnce())
    await backend.signIn(NEWCOMER)
    finishUpload({ code: 0, data: 'https://img.voltara.example/a.png' })
    await upload
    // The finished picture is not attached for the new member, and the single call shows that the
    // second file was not uploaded at all.
    expect([draft.attachments, vi.mocked(uploadFile).mock.calls.length]).toEqual([[], 1])
  })

  test("a visitor's text and model outlast the login, and that model answers", async () => {
    const visitor = await visit()
    await visitor.selectChatModel(visitor.choice.offeredWith(REASONING_MODEL) as AiChatModel)
    // The leading space shows that the text is kept as it was typed.
    await visitor.say(' 你好')
    expect(backend.toast()).toBe('请先登录后发送')
    visitor.cover()
    const member = await visitAs(NEWCOMER)
    // The stored draft is emptied once the member's page has taken it over, so it is not filled in
    // a second time.
    expect([member.draft.text, getStorage('tvrn:chat:login-draft')]).toEqual([' 你好', ''])
    await member.sendAssistantMessage()
    expect(member.conversations.value).toMatchObject([{ modelId: REASONING_MODEL }])
    expect(member.choice.params.maxTokens).toBe(8192)
    // Reasoning in the reply shows that the model chosen before the login answered, not just that
    // it was selected.
    expect(member.transcript.messages.value[1]?.reasoningContent).toBeTruthy()
  })

  test('what somebody else wrote before a login is not shown to the next member', async () => {
    // The writer is 10001 and the member who signs in is 10002, so the text is withheld.
    setStorage('tvrn:chat:login-draft', { writerId: 10001, inputText: '我的病历' })
    expect((await visitAs(NEWCOMER)).draft.text).toBe('')
  })

  test('a draft changes only the parameters that it holds', async () => {
    // The null temperature counts as absent like the two missing switches, so only maxTokens
    // leaves its default.
    setStorage('tvrn:chat:login-draft', { params: { maxTokens: 2048, temperature: null } })
    const { choice } = await visit()
    expect(choice.params).toEqual({ temperature: 0.7, maxTokens: 2048, useContext: true, useSearch: false })
  })
})

describe('conversations', () => {
  test('the last one opens, and is moved off a withdrawn model', async () => {
    rememberLastConversation(ON_WITHDRAWN_MODEL)
    const { conversations, texts } = await visitAs()
    expect(backend.toast()).toBe('已切换到可用模型')
    expect(conversations.value.at(-1)).toMatchObject({ title: '给小店起个名字', modelId: FIRST_MODEL })
    expect(texts()).toHaveLength(2)
  })

  test('one that is renamed from the list keeps its own model', async () => {
    const { conversations, choice, renameConversation } = await visitAs()
    // Needs a conversation on another model than the selected one. Otherwise a rename that sent
    // the selected model along would go unnoticed.
    const other = conversations.value.find(({ modelId }) => modelId !== choice.selectedId)
    if (!other) throw new Error('All conversations have one model')
    await renameConversation(other, '新名字')
    expect(conversations.value).toContainEqual(
      expect.objectContaining({ id: other.id, title: '新名字', modelId: other.modelId }),
    )
  })

  test('one whose new name is refused keeps the old', async () => {
    const { conversations, renameConversation } = await visitAs()
    const [conversation] = conversations.value
    if (!conversation) throw new Error('There is no conversation')
    await backend.fail('/ai/chat/conversation/update', { answer: REFUSAL })
    await renameConversation(conversation, '新名字')
    expect([backend.toast(), conversations.value[0]?.title]).toEqual([REFUSAL.msg, conversation.title])
  })

  test('a slow answer for the former one is dropped', async () => {
    const { openConversation, texts } = await visitAs()
    // The delay falls on DRILLS, which is opened first. The four texts at the end are those of
    // TEAPOT.
    await backend.fail(MESSAGES, { delayMs: 50 })
    await openConversation({ id: DRILLS })
    await openConversation({ id: TEAPOT })
    await backend.settled()
    expect(texts()).toHaveLength(4)
  })

  test('a new one is not filled with the messages of the former that come late', async () => {
    const { transcript, createConversation, texts } = await visitAs()
    await backend.fail(MESSAGES, { delayMs: 500 })
    const loading = transcript.load()
    await createConversation()
    await loading
    // The late messages must stay out of the new conversation's cache as well, or they would come
    // back at its next opening.
    expect([texts(), readChatCache(transcript.conversationId.value)]).toEqual([[], []])
  })

  test('deleting the only one begins a new one', async () => {
    const { say, deleteConversation, conversations, transcript, texts } = await visitAs(NEWCOMER)
    const id = transcript.conversationId.value ?? ''
    await say('你好')
    await deleteConversation({ id })
    expect(conversations.value).toMatchObject([{ id: transcript.conversationId.value, title: '新对话' }])
    // The deleted conversation's cache goes with it.
    expect([texts(), readChatCache(id), backend.toast()]).toEqual([[], [], '已删除'])
  })

  test('one whose deletion got no answer is gone all the same', async () => {
    const { deleteConversation, conversations } = await visitAs()
    // A missing answer does not mean a refusal, so the conversation leaves the list. An answer
    // with an error code, as in the next test, keeps it.
    await backend.fail('/ai/chat/conversation/delete', { drop: true })
    await deleteConversation({ id: DRILLS })
    expect(conversations.value).not.toContainEqual(expect.objectContaining({ id: DRILLS }))
    expect(backend.toast()).toBe('已删除')
  })

  test('one whose deletion is refused stays', async () => {
    const { deleteConversation, conversations } = await visitAs()
    await backend.fail('/ai/chat/conversation/delete', { answer: REFUSAL })
    await deleteConversation({ id: DRILLS })
    expect(conversations.value).toContainEqual(expect.objectContaining({ id: DRILLS }))
    expect(backend.toast()).toBe(REFUSAL.msg)
  })

  test('a new one that was asked for during the first load stays open', async () => {
    await backend.signIn()
    await backend.fail(CONVERSATIONS, { delayMs: 50 })
    const { result: assistant } = inPage(useAssistant, '/pages/ai/index')
    // Asked for while the list is still 50 ms away. When the list comes, it must not open an older
    // conversation over the new one.
    await assistant.createConversation()
    await backend.settled()
    expect(assistant.conversations.value[0]).toMatchObject({
      id: assistant.transcript.conversationId.value,
      title: '新对话',
    })
  })

  test('two quick taps begin one', async () => {
    const { createConversation, conversations } = await visitAs()
    const known = conversations.value.length
    await Promise.all([createConversation(), createConversation()])
    // A third call after the first two have ended adds none either, as the new conversation is
    // still empty.
    await createConversation()
    expect(conversations.value).toHaveLength(known + 1)
  })

  test('one that is opened during a deletion stays open', async () => {
    const { deleteConversation, openConversation, transcript } = await visitAs()
    await backend.fail(CONVERSATIONS, { delayMs: 200 })
    const deleted = deleteConversation({ id: TEAPOT })
    // The deletion has closed its conversation and now waits for the delayed list. Opening another
    // in this gap must outweigh what the deletion would open at its end.
    await vi.waitFor(() => expect(transcript.conversationId.value).toBeUndefined(), { interval: 5 })
    await openConversation({ id: DRILLS })
    await deleted
    expect(transcript.conversationId.value).toBe(DRILLS)
  })

  test('a list that is answered after the sign-out opens nothing', async () => {
    const list = await backend.signIn().then(ChatApi.getChatConversationList)
    // The real list, fetched while signed in, is played back 200 ms late, so that it arrives full
    // although nobody is signed in any more.
    await backend.fail(CONVERSATIONS, { answer: { code: 0, data: list }, delayMs: 200 })
    const { result: assistant } = inPage(useAssistant, '/pages/ai/index')
    await vi.waitFor(() => expect(assistant.choice.selected).toBeDefined(), { interval: 5 })
    useUserStore().logout()
    await backend.settled()
    expect([assistant.conversations.value, assistant.transcript.conversationId.value]).toEqual([[], undefined])
    expect(backend.toast()).toBeUndefined()
  })

  // After a lapse the same member finds the draft again and another member does not. A logout
  // drops it even for the one who wrote it.
  test.each([
    ['lapse', 10001, '写到一半'],
    ['lapse', NEWCOMER, ''],
    ['logout', 10001, ''],
  ] as const)('after a %s, member %i finds the draft %j', async (ending, id, text) => {
    const { draft, transcript } = await visitAs()
    const opened = transcript.conversationId.value
    draft.text = '写到一半'
    useUserStore()[ending]()
    await backend.settled()
    // A lapse also leaves the conversation open, while a logout closes it.
    expect(transcript.conversationId.value).toBe(ending === 'lapse' ? opened : undefined)
    await backend.signIn(id)
    await backend.settled()
    expect(draft.text).toBe(text)
  })

  test('the next member sees nothing of the former', async () => {
    const { texts, conversations, balance } = await visitAs()
    await useUserStore().logout()
    await backend.settled()
    expect([texts(), conversations.value, balance.data]).toEqual([[], [], undefined])
    await backend.signIn(NEWCOMER)
    await backend.settled()
    expect([conversations.value.length, balance.data]).toEqual([1, 25_000])
  })

  // Each list the page waits for fails in turn, the messages once without an answer and once with
  // a refusal.
  test.each([
    ['/ai/chat/model/simple-list', { status: 0 }],
    [CONVERSATIONS, { status: 0 }],
    [MESSAGES, { status: 0 }],
    [MESSAGES, { answer: REFUSAL }],
  ])('no list from %s offers a retry: %j', async (path, fault) => {
    await backend.fail(path, fault)
    const { awaitedLoad, texts } = await visitAs()
    expect(awaitedLoad.value?.status).toBe('failed')
    // The one reload has to carry the rest of the loading with it: all four messages stand
    // afterwards, whichever list had failed.
    await awaitedLoad.value?.reload()
    await backend.settled()
    expect([awaitedLoad.value, texts().length]).toEqual([undefined, 4])
  })

  test.each([
    ['is refused keeps its card', { answer: REFUSAL }, REFUSAL.msg, true],
    ['got no answer is gone all the same', { drop: true }, '已删除', false],
  ])('a failed task whose deletion %s', async (_, fault, toast, isKept) => {
    const { transcript, tasks } = await visitAs()
    const card = { type: 'task', taskId: 't', recordId: FAILED_WORK, status: 'failed' } as const
    transcript.append(card)
    await backend.fail('/ai/order/delete', fault)
    const deletion = tasks.deleteFailedTask(card)
    // The deletion waits for this answer, so awaiting it any earlier would hang.
    answerDialog('confirm')
    await deletion
    expect([backend.toast(), transcript.messages.value.some(({ taskId }) => taskId === 't')]).toEqual([toast, isKept])
  })

  test('a load that is answered after the page has closed starts no poll', async () => {
    const { transcript, close } = await visitAs()
    // Only a bound task is restored as a card, and its pending status is what would start a poll.
    bindTaskToConversation('t', TEAPOT)
    const running = { list: [{ taskId: 't', type: 'image', status: 'pending' }] }
    await backend.fail('/ai/order/page', { answer: { code: 0, data: running } })
    const timers = vi.spyOn(globalThis, 'setTimeout')
    const loading = transcript.load()
    close()
    await loading
    // 5000 ms is the step of the task polls. Other timers may well be set, so only this delay is
    // ruled out.
    expect(timers.mock.calls.map(([, ms]) => ms)).not.toContain(5000)
  })
})
