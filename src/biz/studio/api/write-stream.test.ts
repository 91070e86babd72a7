import { expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { generateDigitalHumanScriptStream as write } from './write-stream'

const backend = useStandIn()

async function answering(body: string, status = 200) {
  // Both steps come before the stub, which would answer later calls of `fetch` with the test's
  // body.
  await backend.signIn()
  await backend.settled()
  vi.stubGlobal('fetch', async () => new Response(body, { status }))
}

test('a script that is cut inside its characters arrives whole, piece by piece', async () => {
  await backend.signIn()
  const pieces: string[] = []
  const script = await write({ prompt: '秋茶' }, { onChunk: piece => pieces.push(piece) })
  expect(pieces).toEqual(['大家好，', '今天聊聊秋茶。', '三个小细节，', '看完你就懂了。'])
  expect(script).toBe(pieces.join(''))
})

test('a visitor is asked to sign in', () => expect(write()).rejects.toThrow('请先登录后再使用AI帮写'))

// In the second row text follows a complaint and wins, though its frame has no closing blank line.
test.each([
  ['data: {"choices":[{"delta":{"content":"甲"}}]}\r\ndata: 乙\r\n\r\ndata: [DONE]\n\n', '甲乙'],
  ['data: {"code":500,"msg":"忙"}\n\ndata: {"text":"甲"}', '甲'],
  ['{"code":0,"data":{"content":"甲"}}', '甲'],
])('%j is the script %j', async (body, script) => {
  await answering(body)
  expect(await write()).toBe(script)
})

// The first row expects the earlier of two complaints.
test.each([
  ['data: {"code":500,"msg":"忙"}\n\ndata: {"code":501}\n\n', 200, '忙'],
  ['{"code":0,"data":""}', 200, 'AI帮写暂无返回内容'],
  ['{"code":401}', 200, 'AI帮写失败'],
  ['', 502, 'AI帮写失败(502)'],
])('%j with status %i fails with %j, told once', async (body, status, words) => {
  await answering(body, status)
  const told: unknown[] = []
  await expect(write({}, { onError: error => told.push(error) })).rejects.toEqual(new Error(words))
  expect(told).toEqual([new Error(words)])
})
