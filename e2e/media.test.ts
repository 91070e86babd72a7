import type { Locator } from '@playwright/test'
import { expectAccessible } from './support/accessible'
import { pickFromGallery } from './support/gallery'
import { expect, test } from './support/test'

const isDrawn = (picture: Locator) =>
  expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

test.describe('the uploader', () => {
  test.beforeEach(({ app }) => app.signIn())

  test('uploads and shows what is chosen in the gallery, up to its limit', async ({ page, app, backend, phone }) => {
    await app.open('/workbench/uploader')
    const pictures = app.top.getByRole('region', { name: 'pictures' })
    const add = pictures.getByRole('button', { name: '添加图片' })
    await add.click()
    await pickFromGallery(page, '苹果', '蛋糕')
    await isDrawn(pictures.getByRole('img', { name: '图片 2' }))
    expect(await backend.calls('/infra/file/create')).toMatchObject(Array(2).fill({ body: { type: 'image/webp' } }))
    expect(await phone.calls('deleteCachedImage')).toHaveLength(2)

    await add.click()
    await pickFromGallery(page, '花束', '帐篷')
    await expect(app.top.getByRole('log')).toHaveText(/^(https:\/\/img\.voltara\.example\/uploads\/[\w.-]+ ?){3}$/)
    await expect(add).toBeHidden()
    await pictures.getByRole('button', { name: '删除图片 1' }).click()
    await expect(add).toHaveText('2/3')
  })

  test('replaces its one picture', async ({ page, app }) => {
    await app.open('/workbench/uploader')
    const proof = app.top.getByRole('region', { name: 'proof' })
    const reported = app.top.getByRole('log')
    await proof.getByRole('button', { name: '添加图片' }).click()
    await pickFromGallery(page, '苹果')
    await expect(reported).toContainText('https://')
    const first = await reported.innerText()

    await proof.getByRole('button', { name: '更换' }).click()
    await pickFromGallery(page, '蛋糕')
    await expect(reported).not.toContainText(first)
    await expect(proof.getByRole('img')).toHaveCount(1)
    await expectAccessible(page)
  })

  test('keeps the pictures that arrived when one fails', async ({ page, app, backend }) => {
    await backend.fail('/infra/file/presigned-url', { answer: { code: 0, data: { uploadUrl: 'http://x' } } })
    await app.open('/workbench/uploader')
    const add = app.top.getByRole('region', { name: 'pictures' }).getByRole('button', { name: '添加图片' })
    await add.click()
    await pickFromGallery(page, '苹果', '蛋糕')
    await expect(app.toast).toHaveText('上传地址必须使用 HTTPS')
    await expect(add).toHaveText('1/3')
  })

  test("leaves the backend's reason on the screen when it gives no ticket", async ({ page, app, backend }) => {
    await backend.fail('/infra/file/presigned-url', { answer: { code: 1001, msg: '存储空间已满' } })
    await app.open('/workbench/uploader')
    const add = app.top.getByRole('region', { name: 'proof' }).getByRole('button', { name: '添加图片' })
    await add.click()
    await pickFromGallery(page, '苹果')
    await expect(app.toast).toHaveText('存储空间已满')
  })

  test('says nothing on a cancel, and names a refused permission', async ({ page, app, phone }) => {
    await app.open('/workbench/uploader')
    const add = app.top.getByRole('region', { name: 'proof' }).getByRole('button', { name: '添加图片' })
    await add.click()
    await pickFromGallery(page)
    await expect(add).toBeEnabled()
    expect(await app.toast.count()).toBe(0)

    await phone.set('permissions', { albumAuthorized: 'denied' })
    await add.click()
    await page.getByRole('button', { name: '从相册选择' }).click()
    await expect(app.toast).toHaveText('未获得相册权限，请在系统设置中允许后重试')
  })

  test('opens the camera without a second sheet', async ({ page, app }) => {
    await app.open('/workbench/uploader')
    await app.top.getByRole('region', { name: 'proof' }).getByRole('button').click()
    const [chooser] = await Promise.all([
      page.waitForEvent('filechooser'),
      page.getByRole('button', { name: '拍摄' }).click(),
    ])
    expect(await chooser.element().getAttribute('capture')).toBe('environment')
  })

  test("takes the browser's chooser without a host, and scales a large photo down", async ({ page, app, phone }) => {
    await phone.set('plainBrowser', true)
    await app.open('/workbench/uploader')
    const proof = app.top.getByRole('region', { name: 'proof' })
    const photo = await page.evaluate(() =>
      Object.assign(document.createElement('canvas'), { width: 4096, height: 1024 }).toDataURL('image/jpeg'),
    )
    const buffer = Buffer.concat([Buffer.from(photo.replace(/^.*,/, ''), 'base64'), Buffer.alloc(1_000_000)])
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), proof.getByRole('button').click()])
    await chooser.setFiles({ name: '照片 1.jpg', mimeType: 'image/jpeg', buffer })
    await expect(proof.getByRole('img', { name: '图片 1' })).toHaveJSProperty('naturalWidth', 2048)
  })

  for (const [name, mimeType] of [
    ['proof.html', 'text/html'],
    ['proof.svg', 'image/svg+xml'],
    ['proof.mp4', 'video/mp4'],
  ] as const) {
    test(`refuses ${name} where a picture is asked for`, async ({ page, app, phone, backend }) => {
      await phone.set('plainBrowser', true)
      await app.open('/workbench/uploader')
      const add = app.top.getByRole('region', { name: 'proof' }).getByRole('button')
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), add.click()])
      await chooser.setFiles({ name, mimeType, buffer: Buffer.from('<svg onload="alert(1)"/>') })
      await expect(app.toast).toHaveText('不支持该文件格式，请重新选择')
      await expect(add).toBeEnabled()
      expect(await backend.calls('/infra/file/presigned-url')).toEqual([])
    })
  }
})

test.describe('the album', () => {
  test('gets each of two pictures once when they are saved together', async ({ app, phone }) => {
    await app.open('/workbench/host')
    await app.top.getByRole('button', { name: 'save two' }).click()
    await expect(app.toast).toHaveText('保存成功')
    await expect(app.top.getByRole('log')).toHaveText('[true,true,true]')
    expect(await phone.get('album')).toMatchObject([{ type: 'image/webp' }, { type: 'image/gif' }])
  })

  test('tells of a failed download, and goes on with the next picture', async ({ page, app }) => {
    await page.route('**/cake-1a.webp', route => route.fulfill({ status: 404 }))
    await app.open('/workbench/host')
    await app.top.getByRole('button', { name: 'save two' }).click()
    await expect(app.top.getByRole('log')).toHaveText('[false,false,true]')
  })

  for (const os of ['android', 'ios']) {
    test(`leads to the settings when ${os} refuses`, async ({ page, app, phone }) => {
      await phone.set('os', os)
      await phone.set('permissions', { albumAuthorized: 'denied' })
      await app.open('/workbench/host')
      const save = app.top.getByRole('button', { name: 'save data' })
      await save.click()
      await expect(app.dialog).toContainText('无法保存到相册')
      await app.dialog.getByRole('button', { name: '前往设置' }).click()
      await page.getByRole('button', { name: '全部允许' }).click()
      await save.click()
      await expect(app.toast).toHaveText('保存成功')
    })
  }

  test('is a download in a plain browser', async ({ page, app, phone }) => {
    await phone.set('plainBrowser', true)
    await app.open('/workbench/host')
    const [download] = await Promise.all([
      page.waitForEvent('download'),
      app.top.getByRole('button', { name: 'save data' }).click(),
    ])
    expect(download.suggestedFilename()).toMatch(/^image-\d+\.gif$/)
    expect(await download.failure()).toBeNull()
  })

  test("answers the kit's own calls on an Android host", async ({ page, app, phone }) => {
    await app.open('/workbench/host')
    await app.top.getByRole('button', { name: 'choose and save' }).click()
    await pickFromGallery(page, '小熊')
    await expect(app.top.getByRole('log')).toHaveText('["IMG_1.webp"]')
    expect(await phone.calls('saveMediaToGallery')).toHaveLength(1)
  })
})
