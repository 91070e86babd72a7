/*
 * Follows files from the choice to their registration, with a scripted backend and a simulated
 * phone. Reading the file and the PUT are mocked, so each test can make one step succeed or fail
 * and then look at what was sent or registered.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { KitError } from '@/kit/error'
import { readFile } from '@/kit/files'
import { putBytes } from '@/kit/upload'
import { chooseAndUploadFile, uploadToPresignedUrl } from './choose-and-upload-file'

// The original module is spread in first, so only the named function is replaced.
vi.mock(import('@/kit/files'), async original => ({ ...(await original()), readFile: vi.fn() }))
vi.mock(import('@/kit/upload'), async original => ({ ...(await original()), putBytes: vi.fn() }))

const backend = useStandIn()
const phone = useSimulatedPhone()
/**
 * The scheme is in capitals because the HTTPS check has to ignore case.
 */
const TICKET = { configId: 1, path: 'a.png', uploadUrl: 'HTTPS://s.example/a', url: 'https://i.example/a' }
/**
 * Neither size nor type is given, so both have to be worked out during the upload.
 */
const chosen = { tempFiles: [{ path: '_doc/a.png', name: 'a.png' }] }

const answerTicket = (data: unknown) => backend.fail('/infra/file/presigned-url', { answer: { code: 0, data } })
/**
 * The bodies of the registrations made so far; an empty list means that none was sent.
 */
const registered = async () => (await backend.calls('/infra/file/create')).map(call => call.body)

// The defaults describe a smooth upload of three bytes. The reset also clears the recorded calls,
// without which `not.toHaveBeenCalled` could see the PUT of an earlier test.
beforeEach(async () => {
  await backend.signIn()
  vi.mocked(readFile).mockResolvedValue(new Blob(['abc']))
  vi.mocked(putBytes).mockReset().mockResolvedValue({ statusCode: 200, data: '' })
})

it('registers a file of unknown size and type by what was read', async () => {
  await answerTicket(TICKET)
  // Answering `undefined` from `onChooseFile` keeps the files as chosen.
  const files = await uploadToPresignedUrl(chosen, { onChooseFile: async () => undefined })
  expect(files).toMatchObject([{ url: TICKET.url }])
  expect(await registered()).toEqual([
    { configId: 1, url: TICKET.url, path: 'a.png', name: 'a.png', type: 'application/octet-stream', size: 3 },
  ])
})

// Each row breaks one thing about the ticket. The answer's code stays 0, so these are the checks
// of a ticket's content, not of a refused request.
it.each([
  [null, '上传凭证格式错误'],
  [{ ...TICKET, uploadUrl: 'http://s.example/a' }, '上传地址必须使用 HTTPS'],
  [{ ...TICKET, url: '/a' }, '文件地址必须使用 HTTPS'],
  [{ ...TICKET, configId: null }, '上传凭证缺少文件标识'],
])('sends nothing on the ticket %j', async (ticket, message) => {
  await answerTicket(ticket)
  await expect(uploadToPresignedUrl(chosen)).rejects.toThrow(message)
  expect(putBytes).not.toHaveBeenCalled()
})

// Each row fails at a step before the registration. Status 0 and a rejected PUT share one message,
// as both end in `putError(0)`.
it.each([
  ['文件直传失败（403）', () => vi.mocked(putBytes).mockResolvedValue({ statusCode: 403, data: '' })],
  ['文件直传失败（网络异常）', () => vi.mocked(putBytes).mockResolvedValue({ statusCode: 0, data: '' })],
  ['文件直传失败（网络异常）', () => vi.mocked(putBytes).mockRejectedValue(new KitError('uploadFile', 'no answer'))],
  ['图片文件大小无效', () => vi.mocked(readFile).mockResolvedValue(new Blob())],
  ['当前图片文件不可读取，请重新选择', () => vi.mocked(readFile).mockRejectedValue(new Error('gone'))],
])('registers nothing after %s', async (message, prepare) => {
  // Runs after `beforeEach`, so it overrides the defaults set there.
  prepare()
  await expect(uploadToPresignedUrl(chosen)).rejects.toThrow(message)
  expect(await registered()).toEqual([])
})

it('uploads a choice from the gallery, reporting the progress of all its files together', async () => {
  const files = [{ path: '/c/a.png' }, { path: '/c/b.png' }]
  phone.script('startPortraitGallery', { answer: { ok: true } })
  // The first poll already finds the result ready, so the choice ends at once.
  phone.script('pollPortraitGallery', { answer: { found: true, ready: true, result: { files } } })
  // Each PUT reports 100 as soon as it starts. The first report averages 100 and 0 to 50, and the
  // second brings the mean to 100.
  vi.mocked(putBytes).mockImplementation(async (_bytes, { onProgress }) => {
    onProgress?.(100)
    return { statusCode: 200, data: '' }
  })
  const percents: number[] = []

  const uploaded = await chooseAndUploadFile({
    count: 12,
    sourceType: ['album'],
    onUploadProgress: percent => percents.push(percent),
  })

  // 12 pictures are asked for, but the count is clamped to 9 and reaches the host as text.
  expect(phone.calls('startPortraitGallery')).toEqual([[expect.any(String), '9']])
  // Each uploaded file keeps its chosen fields and gains a `url`.
  expect(uploaded).toMatchObject(files.map(file => ({ ...file, url: expect.stringMatching(/^https:/) })))
  expect(percents).toEqual([50, 100])
})
