import { describe, expect, it, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { chosenMedia, type MediaCalls } from '@/kit/media'
import { nativeMediaCalls } from '../native-media-api'
import { pickPortraitImages, removeCachedImage } from './gallery'
import { nativeMediaMessage, pickerErrorMessage, saveResultOf, toChosenFiles } from './media-values'

const phone = useSimulatedPhone()
const NO_PERMISSION = '未获得相册权限，请在系统设置中允许后重试'
const ready = (result: object) => ({ answer: { found: true, ready: true, result } })

describe('media values', () => {
  it('takes the listed files that have a path, else the result itself', () => {
    expect(
      toChosenFiles({ files: [{ path: ' ' }, null, { path: ' /c/a.png ', size: '7', mimeType: 'image/png' }] }),
    ).toEqual([{ path: '/c/a.png', name: 'a.png', size: 7, type: 'image/png', nativeCached: true }])
    expect(toChosenFiles({ files: [], path: '/c/b', name: '我' })).toMatchObject([{ name: '我', size: 0 }])
  })

  it.each([
    [{}, '操作失败，请重试', '选择图片失败，请重试'],
    [{ code: 'GALLERY_CANCELLED' }, '已取消', '选择图片失败，请重试'],
    [{ message: 'Permission Denied' }, NO_PERMISSION, NO_PERMISSION],
    [{ message: 'permission' }, NO_PERMISSION, 'permission'],
    [{ message: 'not supported', errMsg: '太大' }, '操作失败，请重试', '太大'],
  ])('words %j', (error, general, picking) => {
    expect([nativeMediaMessage(error), pickerErrorMessage(error)]).toEqual([general, picking])
  })

  it('does not call a save without an album path a success', () => {
    expect(saveResultOf({ ok: true, uri: ' content://1 ' })).toEqual({ ok: true, path: 'content://1' })
    expect(saveResultOf({ ok: true })).toEqual({ ok: false, message: '已保存但未返回相册路径，请到相册确认' })
  })
})

describe('the portrait gallery', () => {
  it('asks an older host again without the count', async () => {
    phone.script('startPortraitGallery', { silent: true })
    await expect(pickPortraitImages({ count: 0 })).rejects.toMatchObject({ code: 'NATIVE_BRIDGE_UNAVAILABLE' })
    const id = expect.stringMatching(/^gallery-\d+-\w+$/)
    expect(phone.calls('startPortraitGallery')).toEqual([[id, '1'], [id]])
  })

  it.each([
    [{ answer: { found: false } }, { message: '相册结果通道不可用，请更新 App' }],
    [ready({}), { message: '图片选择失败，请重试' }],
    [ready({ code: 'GALLERY_CANCELLED' }), { code: 'GALLERY_CANCELLED', errMsg: 'chooseImage:fail cancel' }],
  ])('fails on %j', async (poll, error) => {
    phone.script('startPortraitGallery', { answer: { ok: true } })
    phone.script('pollPortraitGallery', poll)
    await expect(pickPortraitImages()).rejects.toMatchObject(error)
  })

  it('removes a cached copy through the file system when the bridge does not, and never rejects', async () => {
    await removeCachedImage('_cache/gone.png')
    expect(phone.calls('removeFile')).toEqual(['_cache/gone.png'])
  })
})

describe('the replaced media calls', () => {
  function replaced() {
    const choose = async () => chosenMedia([])
    const own: MediaCalls = {
      chooseImage: vi.fn(choose),
      chooseMedia: vi.fn(choose),
      saveImageToPhotosAlbum: vi.fn(),
      saveVideoToPhotosAlbum: vi.fn(),
    }
    return { own, calls: nativeMediaCalls(own) }
  }

  it.each([
    [12, '9'],
    [0, '1'],
  ])('ask the gallery for %i pictures as %s', async (count, asked) => {
    phone.script('pickImages', { answer: { ok: true } })
    phone.script('pollPickedImages', ready({ path: '/c/a.png' }))
    const { tempFilePaths } = await replaced().calls.chooseMedia({ count, sourceType: ['album'] })
    expect(tempFilePaths).toEqual(['/c/a.png'])
    expect(phone.calls('pickImages')).toEqual([[expect.any(String), asked]])
  })

  it('leave the camera, videos and a silent gallery to the kit', async () => {
    const { own, calls } = replaced()
    phone.script('pickImages', { silent: true })
    await calls.chooseImage({ sourceType: ['camera'] })
    await calls.chooseImage({ sourceType: ['album'], count: 2 })
    await calls.chooseMedia({ mediaType: ['image', 'video'] })
    expect(vi.mocked(own.chooseImage).mock.calls).toEqual([
      [{ sourceType: ['camera'] }],
      [{ sourceType: ['album'], count: 2 }],
    ])
    expect(own.chooseMedia).toHaveBeenCalledWith({ mediaType: ['image', 'video'] })
  })

  it("report a refusal in the kit's form", async () => {
    phone.set('permissions', { albumAuthorized: 'denied' })
    await expect(replaced().calls.chooseImage({ sourceType: ['album'] })).rejects.toMatchObject({
      errMsg: `chooseImage:fail ${NO_PERMISSION}`,
      message: NO_PERMISSION,
    })
  })

  it.each([
    [{ ok: true, path: '/album/1' }, 0],
    [{ ok: false }, 1],
  ])('save by the full path, and after %j ask the kit %i times', async (answer, times) => {
    const { own, calls } = replaced()
    phone.script('saveMediaToGallery', { answer })
    await calls.saveVideoToPhotosAlbum({ filePath: '_doc/a.mp4' })
    expect(phone.calls('saveMediaToGallery')).toEqual([[expect.any(String), 'file:///data/voltara/doc/a.mp4', 'video']])
    expect(own.saveVideoToPhotosAlbum).toHaveBeenCalledTimes(times)
  })
})
