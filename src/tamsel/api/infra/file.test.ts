import { afterEach, describe, expect, it, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { KitError } from '@/kit/error'
import { messages } from '@/kit/messages/state'
import { uploadFile as uploadMultipart } from '@/kit/upload'
import { getAccessToken } from '@/tamsel/request'
import { uploadFile } from './file'

vi.mock(import('@/kit/upload'), async original => ({ ...(await original()), uploadFile: vi.fn() }))

const standIn = useStandIn()
const multipart = vi.mocked(uploadMultipart)
const STORED = '{"code":0,"msg":"","data":"https://img.voltara.example/uploads/1.png"}'

describe('uploadFile', () => {
  afterEach(() => expect(messages.loading.count).toBe(0))

  it('sends the file under the indicator, with the token but without the device headers', async () => {
    await standIn.signIn()
    multipart.mockResolvedValue({ statusCode: 200, data: `\uFEFF \n${STORED} ` })
    const onProgress = vi.fn()

    const upload = uploadFile('blob:portrait', 'avatar', onProgress)

    expect(messages.loading).toMatchObject({ count: 1, title: '上传中', holdsPage: false })
    expect(await upload).toEqual(JSON.parse(STORED))
    expect(multipart).toHaveBeenLastCalledWith({
      url: 'https://api.voltara.example/app-api/infra/file/upload',
      filePath: 'blob:portrait',
      name: 'file',
      formData: { directory: 'avatar' },
      header: { Accept: '*/*', 'tenant-id': '1', Authorization: `Bearer ${getAccessToken()}` },
      onProgress,
    })
  })

  it.each([
    [413, STORED, '头像上传失败（HTTP 413）'],
    [0, STORED, '头像上传失败（HTTP 未知）'],
    [200, '<html>', '头像上传响应异常'],
    [200, '[]', '头像上传响应异常'],
    [200, '{"code":401,"msg":"账号未登录"}', '账号未登录'],
    [200, '{"data":"https://img.voltara.example/1.png"}', '头像上传失败'],
    [200, '{"code":0,"data":"  "}', '头像上传响应异常'],
    [200, '{"code":0,"data":{"url":"x"}}', '头像上传响应异常'],
  ])('rejects HTTP %i with %s as "%s"', async (statusCode, data, message) => {
    multipart.mockResolvedValue({ statusCode, data })
    await expect(uploadFile('blob:portrait')).rejects.toMatchObject({ message })
  })

  it("hands the phone's own failure on", async () => {
    const failure = new KitError('uploadFile', 'timeout')
    multipart.mockRejectedValue(failure)
    await expect(uploadFile('blob:portrait')).rejects.toBe(failure)
  })
})
