import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { CHAT_CONTENT_TYPE, getKefuMessageList, type KefuMessage, sendKefuMessage } from '@/tamsel/api/promotion/kefu'
import { chinaTimeText } from '@/tamsel/helper/date'
import { contentField, dateLine, textPieces } from './content'
import { useHistory } from './use-history'

const backend = useStandIn()
const LIST = '/promotion/kefu-message/list'
const sendPicture = () => granted(sendKefuMessage({ contentType: CHAT_CONTENT_TYPE.IMAGE, content: 'a.png' }))
const seededIds = (count: number) => Array.from({ length: count }, (_, index) => 90027 - index)

async function opened() {
  await backend.signIn()
  const { result: history } = inPage(useHistory)
  await backend.settled()
  return { history, ids: () => history.messages.map(({ id }) => id) }
}

test('a refresh that crosses an older page leaves every message once, in order, and the cursor whole', async () => {
  const { history, ids } = await opened()
  await backend.fail(LIST, { delayMs: 50 })
  const older = history.loadOlderMessages()
  const picture = await sendPicture()
  await Promise.all([older, history.newest.reload()])
  history.receive({ ...history.messages[0] } as KefuMessage)
  while (history.top === 'more') await history.loadOlderMessages()
  expect(ids()).toEqual([picture, ...seededIds(47)])
})

test('a push of the same instant as the newest row of a page under way stays the newest', async () => {
  const { history, ids } = await opened()
  const refresh = history.newest.reload()
  history.receive({ ...history.messages[0], id: 1 } as KefuMessage)
  await refresh
  expect(ids()).toEqual([1, ...seededIds(20)])
})

test('an older page that failed is asked again', async () => {
  const { history, ids } = await opened()
  await backend.fail(LIST, { status: 500 })
  await history.loadOlderMessages()
  expect([history.top, ids()]).toEqual(['failed', seededIds(20)])
  await history.loadOlderMessages()
  expect(ids().length).toBeGreaterThan(30)
})

test('older messages follow those whose times came as text', async () => {
  await backend.signIn()
  const messages = await granted(getKefuMessageList({ no: 1, limit: 20 }))
  const data = messages.map(message => ({ ...message, createTime: chinaTimeText(message.createTime) }))
  await backend.fail(LIST, { answer: { code: 0, data } })
  const { history, ids } = await opened()
  while (history.top === 'more') await history.loadOlderMessages()
  expect(ids()).toEqual(seededIds(47))
})

test('after more than a page of missed messages no gap is left', async () => {
  const { history, ids } = await opened()
  const missed = []
  for (let count = 0; count < 22; count++) {
    await backend.stepTime(5000)
    missed.unshift(await sendPicture())
  }
  await history.newest.reload()
  while (history.top === 'more') await history.loadOlderMessages()
  expect(ids()).toEqual([...missed, ...seededIds(47)])
})

test('a refusal does not read as an empty conversation', async () => {
  await backend.fail(LIST, { answer: { code: 1013009000, msg: '客服系统维护中' } })
  expect((await opened()).history.newest).toMatchObject({ status: 'failed', message: '客服系统维护中' })
})

test('the next member finds none of the messages of the one before', async () => {
  const { history, ids } = await opened()
  await backend.signIn(10002)
  await backend.settled()
  expect([history.newest.status, ids().filter(id => seededIds(48).includes(Number(id)))]).toEqual(['ready', []])
})

test('only the names of emoji become pictures', () => {
  const smile = expect.objectContaining({ name: '[微笑]' })
  expect(textPieces('a<b[微笑][加急][[微笑]')).toEqual(['a<b', smile, '[加急]', '[', smile])
})

test.each([
  ['{"text":"你好"}', '你好'],
  ['你好 {', '你好 {'],
  ['42', '42'],
])('the content %s reads %s', (content, text) => expect(contentField({ content }, 'text')).toBe(text))

test('a date stands over a message that is a different while ago than the one before it', () => {
  const now = new Date(2026, 2, 4, 12).getTime()
  const ago = (minutes: number) => ({ contentType: 1, createTime: now - minutes * 60_000 }) as KefuMessage
  const lines = [ago(130), ago(70), undefined].map(older => dateLine(ago(61), older, now))
  expect(lines).toEqual(['2026-03-04 10:59:00', '', ''])
})
