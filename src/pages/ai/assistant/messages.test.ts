import { describe, expect, test, vi } from 'vitest'
import { getStorage, setStorage } from '@/kit/storage'
import { range } from '@/tamsel/helper/list'
import {
  bindTaskToConversation,
  conversationOfTask,
  forgetConversationCache,
  readChatCache,
  saveChatCache,
} from './cache'
import { type AssistantMessage, EMPTY_REPLY, mergeAssistantMessages, messageFromStored, withRowKeys } from './messages'

const stored = (id: number, content = `m${id}`) => messageFromStored({ id, type: 'user', content })
const reply = (id: number) => messageFromStored({ id, type: 'assistant', content: '好' })
const unsent = (content: string): AssistantMessage => ({ type: 'user', localId: 'local-user-1', content })
const card = (taskId: string, more = {}): AssistantMessage => ({ type: 'task', taskId, prompt: '猫', ...more })
const names = (list: AssistantMessage[]) => list.map(({ taskId, id, content }) => taskId ?? id ?? content)

describe('merging', () => {
  const [one, two, three] = [stored(1), stored(2), stored(3)]
  const goOn = (id: number) => stored(id, '继续')

  test.each<[string, AssistantMessage[], AssistantMessage[], AssistantMessage[], unknown[]]>([
    ['a second "继续" stays on a new phone', [goOn(1), two, goOn(3)], [], [], [1, 2, 3]],
    ['and when only the first is cached', [goOn(1), two, goOn(3)], [], [goOn(1), two], [1, 2, 3]],
    [
      'a failed send stays behind the one it followed',
      [one, two, three],
      [],
      [one, unsent('丢了'), three],
      [1, '丢了', 2, 3],
    ],
    ['a send that was stored after all shows once', [one, goOn(2)], [], [one, unsent('继续')], [1, 2]],
    [
      'and so does its reply, whose answer was lost',
      [one, goOn(2), reply(3)],
      [],
      [one, unsent('继续'), { type: 'assistant', content: '网络错误', replyUserLocalId: 'local-user-1' }],
      [1, 2, 3],
    ],
    ['a stored copy is used once', [goOn(1)], [], [unsent('继续'), unsent('继续')], [1, '继续']],
    ['an older equal text is no copy', [goOn(1), two], [], [two, unsent('继续')], [1, 2, '继续']],
    ['nor is one with another id', [goOn(3)], [], [goOn(1)], [1, 3]],
    ['nor is one with other pictures', [{ ...goOn(1), attachmentUrls: ['a'] }], [], [unsent('继续')], ['继续', 1]],
    ['a card that opens the cache stays by its neighbour', [one, two], [card('a')], [card('a'), two], [1, 'a', 2]],
    ['uncached cards come last, however alike', [one], [card('a'), card('b')], [], [1, 'a', 'b']],
    [
      'a reply of which nothing came leaves no bubble',
      [one],
      [],
      [one, { type: 'assistant', localId: 'local-ai-2' }],
      [1],
    ],
  ])('%s', (_, server, cards, cached, expected) => {
    expect(names(mergeAssistantMessages(server, cards, cached))).toEqual(expected)
  })

  test('beyond 100 messages the oldest stay first', () => {
    const server = range(1, 120).map(id => stored(id))
    saveChatCache(7, server)
    expect(names(readChatCache(7))).toEqual(range(21, 120))
    expect(names(mergeAssistantMessages(server, [], readChatCache(7)))).toEqual(range(1, 120))
  })

  test("the backend's fields win, and the local id stays", () => {
    const cached = [
      { ...unsent('旧'), id: 88, reasoningCollapsed: true },
      card('a', { localId: 'x', status: 'pending' }),
    ]
    expect(
      mergeAssistantMessages([stored(88, '新')], [card('a', { localId: 'y', status: 'failed' })], cached),
    ).toMatchObject([
      { localId: 'local-user-1', content: '新', reasoningCollapsed: false },
      { localId: 'x', status: 'failed' },
    ])
  })

  test('the bar of a running task never moves back', () => {
    const [running] = mergeAssistantMessages(
      [],
      [card('a', { status: 'processing', progress: 48 })],
      [card('a', { status: 'processing', progress: 75 })],
    )
    expect(running?.progress).toBe(75)
  })

  test.each([
    [{ type: 'ASSISTANT' }, { type: 'assistant', content: EMPTY_REPLY }],
    [
      { type: 'assistant', reasoningContent: '想' },
      { type: 'assistant', content: '' },
    ],
    [
      { type: 'system', attachmentUrls: null },
      { type: 'user', content: '', attachmentUrls: [] },
    ],
  ])('the stored %o', (fields, expected) => {
    expect(messageFromStored({ id: 1, ...fields })).toMatchObject(expected)
  })

  test('rows of an older cache that share a local id get different keys', () => {
    const [first, second] = withRowKeys([unsent('一'), unsent('二')])
    expect(first?.key).not.toBe(second?.key)
  })
})

describe('the cache', () => {
  const keyOf = (id: number) => `tvrn:chat:conversation-messages:${id}`

  test('holds JSON text without empty values, foreign fields or `loading`', () => {
    const message = { ...unsent(''), loading: true, attachmentUrls: ['', 'a'], progress: 0, createTime: 1 }
    saveChatCache(1, [message])
    expect(JSON.parse(getStorage<string>(keyOf(1)))).toEqual([
      {
        localId: 'local-user-1',
        type: 'user',
        attachmentUrls: ['a'],
        resultImages: [],
        reasoningCollapsed: false,
        progress: 0,
      },
    ])
  })

  test.each(['{"a":', '{}', '[null]', 7])('reads %j as empty', value => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    setStorage(keyOf(2), value)
    expect(readChatCache(2)).toEqual([])
  })

  test('of a deleted conversation goes with its bindings, and no others', () => {
    saveChatCache(3, [card('a')])
    bindTaskToConversation('a', 3)
    bindTaskToConversation('b', 4)
    bindTaskToConversation('提交中', 4)
    forgetConversationCache(3)
    expect(getStorage(keyOf(3))).toBe('')
    expect(['a', 'b', '提交中'].map(conversationOfTask)).toEqual(['', '4', ''])
  })
})
