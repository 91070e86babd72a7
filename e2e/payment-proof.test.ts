import { expectAccessible } from './support/accessible'
import { replaceProof } from './support/proof'
import { holdUploads } from './support/requests'
import { expect, test } from './support/test'

const SUBMIT = '/pay/order/personal-qr/submit-proof'

test('a proof can be replaced until it is approved', async ({ app, backend, page, phone }) => {
  const { id } = await backend.control<{ id: number }>('createPayOrder')
  const card = app.top.getByRole('region', { name: '付款凭证' })
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click()

  await app.signIn()
  await app.open(`/workbench/payment?id=${id}`)
  await tap('提交凭证')
  await expect(card).toContainText(/已提交，等待审核.*¥50\.00/)
  await expectAccessible(page)

  await tap('修改截图')
  await page.getByRole('button', { name: /相册/ }).click()
  await page.getByRole('dialog', { name: '相册' }).getByRole('button', { name: '取消' }).click()
  await expect(card).toContainText('修改截图')
  await expect(app.toast).toBeHidden()

  await backend.control('refuseProof')
  await phone.leaveAndReturn()
  await expect(card).toContainText('审核未通过，请核对付款后重新提交')
  await replaceProof(page, app.top)
  await expect(card).toContainText('已提交，等待审核')
  const [first, second, ...more] = await backend.calls(SUBMIT)
  expect([second?.body, more]).toEqual([
    { payOrderId: String(id), paymentProofUrl: expect.stringMatching(/^https:/) },
    [],
  ])
  expect(second?.body).not.toEqual(first?.body)

  await backend.control('approveProof')
  await phone.leaveAndReturn()
  await expect(card).toContainText('人工审核通过')
  await expect(card.getByRole('button', { name: '修改截图' })).toBeHidden()
})

for (const url of ['/pages/movie/order-detail?id=31011', '/pages/benefit/order-detail?id=61010'])
  test(`${url} keeps its proof until another is answered`, async ({ app, backend, page }) => {
    const picture = app.top.getByRole('img', { name: '付款截图' })
    await app.signIn()
    await app.open(url)
    await backend.fail(SUBMIT, { status: 500 })
    await replaceProof(page, app.top)
    await expect(app.toast).toHaveText('提交失败，请稍后重试')
    await expect(picture).toHaveAttribute('src', /payment-proof/)

    await replaceProof(page, app.top)
    await expect(app.toast).toHaveText('已重新提交，等待审核')
    await expect(picture).not.toHaveAttribute('src', /payment-proof/)
    await expect(app.top.getByText('提交失败，请稍后重试')).toBeHidden()
  })

test('a new proof is submitted although its page is left during the upload', async ({ app, page }) => {
  await app.signIn()
  await app.open('/pages/benefit/order-list')
  await app.go('/pages/benefit/order-detail?id=61010')
  const release = await holdUploads(page)
  await replaceProof(page, app.top)
  await expect(page.getByText('上传中…')).toBeVisible()
  await page.goBack()
  await expect(page.getByText('上传中…')).toHaveCount(0)
  release()
  await expect(app.toast).toHaveText('已重新提交，等待审核')
})

test('the countdown follows the clock through a sleep, and finishes once', async ({ app, page }) => {
  await app.signIn()
  await page.clock.install()
  await app.open('/workbench/payment?seconds=5459')
  await expect(app.top.getByRole('timer')).toHaveText(/^90:\d\d$/)
  await expect(app.top.getByText('结束 0 次')).toBeVisible()
  await page.clock.fastForward('02:00:00')
  await expect(app.top.getByRole('timer')).toHaveText('00:00')
  await page.clock.runFor(5000)
  await expect(app.top.getByText('结束 1 次')).toBeVisible()
})
