import { afterEach, describe, expect, it, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { storeFile } from '#sandbox/phone/disk'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { useUserStore } from '@/tamsel/stores/user'
import { useInvitePosters } from './use-invite-posters'

const phone = useSimulatedPhone()
const standIn = useStandIn()

const CONFIG = '/member/invite/poster-config'
const FILE = '_doc/invite-posters/poster.png'
const DOWNLOADED = { statusCode: 200, path: FILE }

async function openPosters() {
  await standIn.signIn()
  // The scripted downloader only answers with a path, so the file behind it has to exist already.
  storeFile(FILE, new Blob(['poster']))
  phone.script('downloadPackage', { answer: DOWNLOADED })
  const { result: posters, close } = inPage(useInvitePosters)
  await posters.openInvitePosters()
  return { posters, close }
}

afterEach(() => {
  // Open questions live in shared state and would otherwise be found by the next test.
  for (const question of messages.questions) question.dismiss()
})

// A poster address without https counts as no poster. The backend's own message is shown where
// there is one, the general text where no answer came.
it.each([
  [{ answer: { code: 0, data: [{ posterUrl: 'http://img.voltara.example/a.png' }] } }, '邀请海报暂不可用'],
  [{ answer: { code: 1004005000, msg: '海报正在更新' } }, '海报正在更新'],
  [{ status: 0, times: 9 }, '邀请海报获取失败，请稍后重试'],
])('opens no preview without a poster: %j', async (fault, text) => {
  // Has to precede `openPosters`, which fetches the config at once.
  await standIn.fail(CONFIG, fault)
  const { posters } = await openPosters()
  expect([posters.config, standIn.toast()]).toEqual([undefined, text])
})

it('closes for the next member, whom the link does not belong to', async () => {
  const { posters } = await openPosters()
  await useUserStore().logout()
  expect(posters.config).toBeUndefined()
})

describe('saving in the App', () => {
  // The first gallery refuses without a reason, so the second one's words decide. 'user cancel' is
  // recognised as cancelling and keeps its code 12; 'disk full' has no code and gets the default
  // GALLERY_SAVE_FAILED.
  it.each([
    [{ message: 'user cancel', code: '12' }, '已取消保存（12）'],
    [{ message: 'disk full' }, '保存失败，请检查相册权限和存储空间后重试（GALLERY_SAVE_FAILED）'],
  ])('tells why both galleries refused, and leaves no file: %j', async (refusal, text) => {
    const { posters } = await openPosters()
    phone.script('saveMediaToGallery', { answer: { ok: false } })
    phone.script('saveToAlbum', { answer: { ok: false, ...refusal } })
    await posters.saveCurrent()
    expect(standIn.toast()).toBe(text)
    // The file is removed once, even though neither gallery took it.
    expect(phone.calls('deleteCachedImage')).toEqual([[FILE]])
  })

  it('falls back to the second gallery', async () => {
    const { posters } = await openPosters()
    phone.script('saveMediaToGallery', { answer: { ok: false } })
    await posters.saveCurrent()
    expect(standIn.toast()).toBe('当前海报已保存到手机')
  })

  it('saves all of them', async () => {
    const { posters } = await openPosters()
    for (const call of ['saveMediaToGallery', 'deleteCachedImage']) phone.script(call, { answer: { ok: true } })
    await posters.saveAllPosters()
    // Compares order and number as well: one download for each poster, in the order of the config.
    const downloads = posters.config?.posterUrls.map(url => expect.objectContaining({ url }))
    expect(phone.calls('downloadPackage')).toEqual(downloads)
    expect(standIn.toast()).toBe('3 张海报已全部保存')
  })

  it('takes the poster that is in front', async () => {
    const { posters } = await openPosters()
    posters.current = 1
    await posters.saveCurrent()
    expect(phone.calls('downloadPackage')).toMatchObject([{ url: posters.config?.posterUrls[1] }])
  })

  it('leads to the settings when the album is forbidden', async () => {
    const { posters } = await openPosters()
    // Denied only after the preview has opened, so the refusal is met while saving.
    phone.set('permissions', { albumAuthorized: 'denied' })
    await posters.saveAllPosters()
    expect(messages.questions).toMatchObject([{ options: { title: '无法保存到相册', confirmText: '前往设置' } }])
    // One download out of three posters: the first failure ends the series.
    expect(phone.calls('downloadPackage')).toHaveLength(1)
  })

  it('blames the network when the very first download fails', async () => {
    const { posters } = await openPosters()
    // Nothing has been saved yet, so the toast names the cause rather than a count of 0.
    phone.script('downloadPackage', { answer: { statusCode: 0 } })
    await posters.saveAllPosters()
    expect(standIn.toast()).toBe('海报下载失败，请检查网络后重试')
  })

  it('stays open while it works; leaving aborts the download, saves nothing and says nothing', async () => {
    const { posters, close } = await openPosters()
    // The delay keeps the download under way long enough for the steps below to happen during it.
    phone.script('downloadPackage', { answer: DOWNLOADED, delayMs: 30 })
    const saving = posters.saveAllPosters()
    // A second save during the first starts nothing, as the single download below confirms.
    await posters.saveCurrent()
    posters.close()
    expect(posters.config).toBeDefined()
    // Leaving before the download has begun would prove nothing about aborting it.
    await vi.waitUntil(() => phone.calls('downloadPackage').length, { interval: 1 })
    close()
    await saving
    expect(phone.calls('downloadPackage')).toHaveLength(1)
    expect(phone.calls('abortPackageDownload')).toHaveLength(1)
    // The phone still answers with a finished file after the abort, yet it must not reach the
    // album.
    expect(phone.calls('saveMediaToGallery')).toEqual([])
    expect(standIn.toast()).toBeUndefined()
  })
})
