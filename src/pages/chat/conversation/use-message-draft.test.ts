import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { useHistory } from './use-history'
import { useMessageDraft } from './use-message-draft'

const backend = useStandIn()
const SEND = '/promotion/kefu-message/send'

async function opened() {
  await backend.signIn()
  const { result } = inPage(() => {
    const chat = useHistory()
    return { chat, ...useMessageDraft(chat) }
  })
  await backend.settled()
  return result
}

test('a message whose answer was lost stands in the conversation, not in the entry; the same words again are a new one', async () => {
  const { chat, text, sendText } = await opened()
  const said = () => chat.messages.filter(({ content }) => content.includes('在吗？')).length
  for (const [fault, outcome] of [
    [{ drop: true }, ['', 1]],
    [{ status: 0 }, ['在吗？', 1]],
  ] as const) {
    await backend.fail(SEND, fault)
    text.value = '在吗？'
    await sendText()
    expect([text.value, said()]).toEqual(outcome)
  }
})

test('the same words again come back when they did not go out, also while the first have yet to be shown', async () => {
  const { text, sendText } = await opened()
  text.value = '好'
  await sendText()
  await backend.fail(SEND)
  text.value = '好'
  await sendText()
  expect(text.value).toBe('好')
})

test.each([{ status: 0 }, { answer: { code: 400, msg: '内容含有敏感词' } }])(
  'what did not go out stands before what was typed meanwhile: %j',
  async fault => {
    const { text, sendText } = await opened()
    await backend.fail(SEND, fault)
    text.value = '在吗？'
    const sending = sendText()
    text.value += '还有'
    await sending
    expect(text.value).toBe('在吗？还有')
  },
)

test('a message that fails after its member has left is not shown to the next', async () => {
  const { text, sendText } = await opened()
  await backend.fail(SEND, { status: 500, delayMs: 50 })
  text.value = '我的地址'
  const sending = sendText()
  await useUserStore().logout()
  await sending
  expect(text.value).toBe('')
})
