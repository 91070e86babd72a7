import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { useMessageDraft } from './use-message-draft'

const backend = useStandIn()
const SEND = '/promotion/kefu-message/send'

test.each([{ status: 0 }, { answer: { code: 400, msg: '内容含有敏感词' } }])(
  'what did not go out stands before what was typed meanwhile: %j',
  async fault => {
    await backend.signIn()
    const { text, sendText } = inPage(useMessageDraft).result
    await backend.fail(SEND, fault)
    text.value = '在吗？'
    const sending = sendText()
    text.value += '还有'
    await sending
    expect(text.value).toBe('在吗？还有')
  },
)

test('a message that fails after its member has left is not shown to the next', async () => {
  await backend.signIn()
  const { text, sendText } = inPage(useMessageDraft).result
  await backend.fail(SEND, { status: 500, delayMs: 50 })
  text.value = '我的地址'
  const sending = sendText()
  await useUserStore().logout()
  await sending
  expect(text.value).toBe('')
})
