import { expectAccessible } from './support/accessible'
import { cashierOn } from './support/cashier'
import { holdUploads } from './support/requests'
import { test as base, expect } from './support/test'
import { touch } from './support/touch'

const SUBMIT = '/pay/order/submit'
const PROOF = '/pay/order/personal-qr/submit-proof'
const LATE = '订单已超时，可补交真实付款凭证，实付金额将转入余额'
const ASSETS = { balance: 10_000, beans: 1234, compute: '100' }

/** The member's unpaid mall order, for payments that end on the order's own page. */
const UNPAID_ORDER = { merchantOrderId: 20012 }
const ORDER_PAGE = `/pages/order/detail?id=${UNPAID_ORDER.merchantOrderId}`

type Order = { id: number }

const test = base.extend<{ cashier: ReturnType<typeof cashierOn>; openOrder: (terms?: object) => Promise<void> }>({
  cashier: ({ page, app }, use) => use(cashierOn(page, app.top)),

  /** Opens the cashier for a new pay order; a mall order of ￥50.00 unless the terms say otherwise. */
  openOrder: ({ app, backend }, use) =>
    use(async terms => {
      const order = await backend.control<Order>('createPayOrder', terms)
      await app.open(`/pages/pay/index?id=${order.id}`)
    }),
})

test.beforeEach(async ({ app, backend }) => {
  await app.signIn()
  await backend.control('assets', ASSETS)
})

test('beans take a fifth off, and the wallet pays the rest once it is confirmed', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
}) => {
  await openOrder()
  await expect(cashier.method(/^支付宝支付/)).toBeChecked()
  await cashier.tap(/选择抵扣/)
  await cashier.choose(/￥10\.00.*最高可用1000Plimbit/)
  await expectAccessible(page)
  await cashier.tap('确定')
  await expect(cashier.button(/已抵扣￥10\.00/)).toBeVisible()
  await expect(cashier.amount).toContainText('￥40.00')
  await expectAccessible(page)

  await cashier.choose(/^算力\+余额/)
  await expect(cashier.amount).toContainText('￥45.00')
  await cashier.choose(/^余额支付/)
  await expect(cashier.amount).toContainText('￥40.00')

  await cashier.tap('立即支付')
  await app.dialog.getByRole('button', { name: '取消' }).click()
  await cashier.payFromWallet()
  await expect(app.top).toContainText(/支付成功\s*￥40\.00\s*\+\s*Plimbit抵扣￥10\.00/)
  expect(await backend.calls(SUBMIT)).toHaveLength(1)
  expect(await backend.control('assets')).toEqual({ ...ASSETS, balance: 6000, beans: 234 })
})

test('beans that cover the price need no method and no proof', async ({ app, backend, cashier, openOrder }) => {
  await backend.control('setPayApp', { comboPayMaxRate: 100 })
  await openOrder({ price: 1000 })
  await cashier.choose(/^支付宝个人/)
  await cashier.tap(/选择抵扣/)
  await cashier.choose(/^自定义/)
  const count = app.top.getByRole('textbox', { name: '使用Plimbit数量' })
  await count.fill('150')
  await count.blur()
  await expect(count).toHaveValue('100')
  await count.pressSequentially('999')
  await expect(count).toHaveValue('1000')
  await cashier.tap('确定')

  await expect(app.top.getByText('Plimbit全额抵扣，无需现金支付')).toBeVisible()
  await expect(app.top.getByText('上传付款截图')).toBeHidden()
  await cashier.tap('Plimbit支付')
  await expect(app.top.getByText('支付成功')).toBeVisible()
  expect(await backend.control('assets')).toEqual({ ...ASSETS, beans: 234 })
})

test('compute pays the share that was confirmed, and a closed sheet changes nothing', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
}) => {
  await openOrder({ computeComboMaxRate: 100 })
  await cashier.choose(/^算力\+余额/)
  await cashier.tap(/算力抵扣/)
  await app.top.getByRole('slider').fill('33')
  await expectAccessible(page)
  await cashier.tap('确定')
  await cashier.tap(/已抵扣￥16\.50/)
  const amount = app.top.getByRole('textbox', { name: '抵扣金额' })
  await amount.clear()
  await amount.pressSequentially('2,50')
  for (const key of ['ArrowLeft', 'ArrowLeft', '3']) await amount.press(key)
  await amount.blur()
  await expect(amount).toHaveValue('2.35')
  await amount.fill('40')
  await cashier.tap('关闭')
  await expect(cashier.amount).toContainText('￥33.50')

  await cashier.payFromWallet()
  await expect(app.top).toContainText(/支付成功\s*￥33\.50\s*\+\s*16\.5算力/)
  expect(await backend.control('assets')).toEqual({ ...ASSETS, balance: 6650, compute: '83.5' })
})

test('a scroll that begins on the slider deducts nothing', async ({ app, cashier, openOrder, page }) => {
  await openOrder()
  await cashier.choose(/^算力\+支付宝\s*（/)
  await cashier.tap(/算力抵扣/)
  await cashier.choose(/^暂不使用算力/)
  const { x = 0, y = 0, height = 0 } = (await app.top.getByRole('slider').boundingBox()) ?? {}
  await touch(page, ...[0, 20, 60, 120].map(up => [{ x: x + 60, y: y + height / 2 - up }]))
  await expect(cashier.method(/^暂不使用算力/)).toBeChecked()
})

for (const method of ['纯算力支付', '算力+余额'])
  test(`compute that covers the price as ${method} costs the fee that it names`, async ({
    app,
    backend,
    cashier,
    openOrder,
  }) => {
    await openOrder({ computeComboMaxRate: 100 })
    await app.top.getByRole('radio', { name: method }).click()
    await expect(app.top).toContainText(/手续费\s*5%（2\.5算力）\s*实付算力\s*52\.5算力/)
    await cashier.tap('立即支付')
    await expect(app.top).toContainText(/支付成功\s*52\.5算力/)
    expect(await backend.control('assets')).toEqual({ ...ASSETS, compute: '47.5' })
  })

test('a payment goes out at the tap, before its payer can leave and pay otherwise', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
}) => {
  await openOrder({ computeComboMaxRate: 100 })
  await app.top.getByRole('radio', { name: '纯算力支付' }).click()
  // If it had to wait for a file, it would go out whenever that came.
  await page.route('**/assets/**', () => {})
  await cashier.tap('立即支付')
  await expect.poll(() => backend.calls(SUBMIT)).toMatchObject([{ body: { channelCode: 'compute' } }])
})

test('an order and its channels that did not load are asked for again', async ({
  app,
  backend,
  cashier,
  openOrder,
}) => {
  await backend.fail('/pay/order/get', { status: 500 })
  await backend.fail('/pay/channel/get-enable-code-list', { status: 500 })
  await openOrder()
  await expect(cashier.button('支付单加载失败')).toBeDisabled()
  await cashier.tap('重新加载')
  await expect(app.top.getByRole('radio')).toHaveText(['支付宝个人收款码'])
  await cashier.tap('重新加载')
  await expect(cashier.method(/^支付宝支付/)).toBeChecked()
  await expect(cashier.button('重新加载')).toBeHidden()
})

test('a phone top-up shows its coupon, and can be left unpaid', async ({ app, backend, cashier, page }) => {
  const data = { basePayAmountCent: 9500, couponDiscountCent: 500, payAmountCent: 9000 }
  await backend.fail('/recharge/order/get', { answer: { code: 0, data } })
  const { id } = await backend.control<Order>('createPayOrder', { orderType: 1, price: 9000 })
  await app.open(`/pages/pay/index?id=${id}&orderType=1&rechargeOrderId=31`)
  await expect(app.top).toContainText(/现金金额¥95\.00\s*优惠券抵扣-¥5\.00\s*实付现金¥90\.00/)
  expect(await backend.calls('/recharge/order/get')).toMatchObject([{ query: { id: '31' } }])

  await cashier.tap('立即支付')
  await cashier.tap('取消付款')
  expect(await backend.calls(SUBMIT)).toMatchObject([{ body: { rechargeOrderId: '31', usePlimbit: false } }])
  await cashier.tap('暂不支付')
  await expect(page).toHaveURL(`/pages/pay/result?id=${id}&orderType=1`)
})

test('the wallet pays nothing for an order that ran out while it asked', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
}) => {
  await page.clock.install()
  await openOrder()
  await cashier.choose(/^余额支付/)
  await cashier.tap('立即支付')
  await expect(app.dialog).toBeVisible()
  await page.clock.fastForward('31:00')
  await app.dialog.getByRole('button', { name: '确定' }).click()
  await expect(cashier.button('提交付款凭证')).not.toHaveAttribute('aria-disabled')
  expect(await backend.calls(SUBMIT)).toEqual([])
})

test('a payment that was cancelled in Alipay can be made again', async ({ app, cashier, openOrder }) => {
  await openOrder()
  await cashier.tap('立即支付')
  await cashier.tap('取消付款')
  await expect(app.toast).toHaveText('支付已手动取消')
  await cashier.tap('立即支付')
  await cashier.tap('确认付款')
  await expect(app.top.getByText('支付成功')).toBeVisible()
})

test('a payer who comes back without a word from the SDK is not left waiting', async ({
  backend,
  cashier,
  openOrder,
  page,
  phone,
}) => {
  await phone.script('requestPayment', { silent: true })
  await openOrder(UNPAID_ORDER)
  await cashier.tap('立即支付')
  await expect.poll(() => phone.calls('requestPayment')).toHaveLength(1)
  await phone.leaveAndReturn()
  await expect(cashier.button('立即支付')).toBeEnabled()
  await backend.control('payerPays')
  await expect(page).toHaveURL(ORDER_PAGE)
})

for (const channel of ['alipay_wap', 'polling_alipay_wap', 'jeepay_alipay_wap'])
  test(`the pay page of ${channel} asks for what beans leave, and its payment is found`, async ({
    backend,
    cashier,
    openOrder,
    page,
  }) => {
    await backend.control('setPayApp', { channelList: [channel] })
    await openOrder(UNPAID_ORDER)
    await cashier.tap(/选择抵扣/)
    await cashier.choose(/最高可用1000Plimbit/)
    await cashier.tap('确定')
    await cashier.tap('立即支付')
    await expect(page.getByRole('dialog', { name: '支付宝' })).toContainText('¥40.00')
    await cashier.tap('确认付款')
    await expect(page).toHaveURL(ORDER_PAGE)
    expect(await backend.control('assets')).toEqual({ ...ASSETS, beans: 234 })
  })

test('a plain browser, which has no SDK, pays on the pay page in a new tab', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
  phone,
}) => {
  await phone.set('plainBrowser', true)
  await app.setStorage('privacy-consent', true)
  await backend.control('setPayApp', { channelList: ['alipay_app', 'alipay_wap'] })
  await openOrder(UNPAID_ORDER)
  for (const name of ['立即支付', '确认付款']) await cashier.tap(name)
  await expect(page.getByText('付款成功')).toBeVisible()
  await page.goBack()
  await expect(page).toHaveURL(ORDER_PAGE)
})

test('a payment in the other app is found on return, though the time ran out meanwhile', async ({
  cashier,
  openOrder,
  page,
}) => {
  await page.clock.install()
  await openOrder(UNPAID_ORDER)
  await cashier.choose(/^支付宝官方支付/)
  await cashier.tap('立即支付')
  await expect(cashier.button('确认付款')).toBeVisible()
  await page.clock.fastForward('31:00')
  await cashier.tap('确认付款')
  await expect(page).toHaveURL(ORDER_PAGE)
})

test('a transfer is proven, refused, proven again and approved', async ({ app, backend, cashier, openOrder, page }) => {
  await openOrder(UNPAID_ORDER)
  const card = app.top.getByRole('region', { name: '支付宝个人收款码' })
  await cashier.choose(/^支付宝个人/)
  await expect(card).toContainText(/本次应付\s*¥50\.00/)
  await expect(cashier.button('我已付款，提交审核')).toBeDisabled()
  await expectAccessible(page)
  await cashier.sendProof()
  await expect(cashier.button('已提交，等待审核')).toBeDisabled()

  await app.reload()
  await expect(card).toContainText('已提交，等待审核')
  await expect(cashier.button('添加图片')).toBeHidden()

  await backend.control('refuseProof')
  await expect(card).toContainText('审核未通过，请核对付款后重新提交')
  await page.reload()
  await expect(card).toContainText('审核未通过，请核对付款后重新提交')
  await cashier.sendProof()
  await expect(card).toContainText('已提交，等待审核')
  expect(await backend.calls(PROOF)).toHaveLength(2)

  await backend.control('approveProof')
  await expect(page).toHaveURL(ORDER_PAGE)
  expect(await backend.control('assets')).toEqual(ASSETS)
})

test('a screenshot that is being replaced is not sent as the proof', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
}) => {
  await openOrder()
  await cashier.choose(/^支付宝个人/)
  for (const name of ['添加图片', /相册/, '苹果', '完成']) await cashier.tap(name)
  await expect(cashier.button('更换')).toBeVisible()

  const release = await holdUploads(page)
  for (const name of ['更换', /相册/, '花束', '完成', '我已付款，提交审核']) await cashier.tap(name)
  await expect(app.toast).toHaveText('图片上传中，请稍候')
  await expect(app.top.getByRole('progressbar', { name: '上传中' })).toBeVisible()
  release()
  await expect(cashier.button('更换')).toBeVisible()
  for (const name of ['我已付款，提交审核', '确认已露出']) await cashier.tap(name)
  await expect(cashier.button('已提交，等待审核')).toBeDisabled()
  const latest = (await backend.calls('/infra/file/create')).at(-1)?.body as { url: string }
  expect(await backend.calls(PROOF)).toMatchObject([{ body: { paymentProofUrl: latest.url } }])
})

test('a transfer that is approved at once shows what was sent, which beans did not lower', async ({
  backend,
  cashier,
  openOrder,
}) => {
  await backend.fail(PROOF, { answer: { code: 0, data: { auditStatus: 20, auditMode: 'AUTO' } } })
  await openOrder()
  await cashier.tap(/选择抵扣/)
  await cashier.choose(/最高可用1000Plimbit/)
  await cashier.tap('确定')
  await cashier.choose(/^支付宝个人/)
  await cashier.sendProof()
  await expect(cashier.amount).toHaveText(/￥50\.00\s*该订单已支付/)
})

test('a transfer that cannot be booked keeps its picture, and one already paid leaves', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
}) => {
  await openOrder(UNPAID_ORDER)
  await backend.fail(SUBMIT, { answer: { code: 1, msg: '当前金额段已满' } })
  await backend.fail(SUBMIT, { answer: { code: 1007002002, msg: '订单已支付' } })
  await cashier.choose(/^支付宝个人/)
  await cashier.sendProof()
  await expect(app.toast).toHaveText('订单匹配中，请等待～')
  await cashier.tap('我已付款，提交审核')
  await cashier.tap('确认已露出')
  await expect(page).toHaveURL(ORDER_PAGE)
  expect(await backend.calls(PROOF)).toEqual([])
})

test('a wallet top-up has no default, and proves its transfer by its own operations if need be', async ({
  app,
  backend,
  cashier,
  openOrder,
}) => {
  await backend.fail('/pay/order/personal-qr/config', { status: 404 })
  await backend.fail(PROOF, { status: 404 })
  await openOrder({ orderType: 20 })
  await cashier.tap('立即支付')
  await expect(app.toast).toHaveText('请选择支付方式')
  await cashier.choose(/^支付宝个人/)
  await cashier.sendProof()
  await expect(cashier.button('返回订单列表')).toBeVisible()
  await backend.control('approveProof')
  await expect(app.top.getByText('支付成功')).toBeVisible()
})

test('an order that runs out still takes a proof, whose amount goes to the wallet', async ({
  app,
  backend,
  cashier,
  openOrder,
  page,
}) => {
  await page.clock.install()
  await openOrder()
  await page.reload()
  await expect(cashier.amount).toContainText(/订单将在0:(30|29):\d\d后自动关闭/)
  await backend.stepTime(31 * 60_000)
  await page.clock.fastForward('31:00')
  await expect(app.top.getByRole('alert')).toHaveText(LATE)
  await expectAccessible(page)

  await cashier.sendProof('提交付款凭证')
  await expect(cashier.amount).toContainText('已提交，等待审核')
  expect(await backend.calls(SUBMIT)).toEqual([])
  await backend.control('approveProof')
  await app.reload()
  await expect(cashier.button('已转入余额')).toBeDisabled()
  expect(await backend.control('assets')).toEqual({ ...ASSETS, balance: 15_000 })
})

test('the time for a transfer ends by what the backend said was left', async ({ app, cashier, openOrder, page }) => {
  await page.clock.install()
  await openOrder()
  await expect(cashier.method(/^支付宝支付/)).toBeChecked()
  await page.clock.fastForward('20:00')
  await cashier.choose(/^支付宝个人/)
  await expect(app.top.getByRole('timer')).toHaveText(/^(10:00|09:\d\d)$/)
  await page.clock.fastForward('11:00')
  await expect(app.top.getByRole('alert')).toHaveText(LATE)
})

test('an answer that comes after the user has gone back replaces no other page', async ({
  app,
  backend,
  cashier,
  page,
  phone,
}) => {
  const { id } = await backend.control<Order>('createPayOrder')
  await app.open('/pages/index/search')
  await app.go(`/pages/pay/index?id=${id}`)
  await cashier.choose(/^模拟支付/)
  await cashier.tap('立即支付')
  await expect(app.top.getByText('支付成功')).toBeVisible()
  await phone.pressBackKey()
  await expect(page).toHaveURL('/pages/index/search')

  let release = () => {}
  const held = new Promise<void>(resolve => (release = resolve))
  await page.route('**/pay/order/get?*', route => held.then(() => route.continue()))
  await app.go(`/pages/pay/index?id=${id}`)
  await expect(cashier.button('检测支付环境中')).toBeVisible()
  await phone.pressBackKey()
  await expect(page).toHaveURL('/pages/index/search')
  const lastRead = page.waitForResponse('**/personal-qr/audit?*')
  release()
  await lastRead
  await expect(page).toHaveURL('/pages/index/search')
})

test('a mall order is paid from its own page, for exactly its price', async ({ app, backend, cashier }) => {
  await backend.control('assets', { balance: 1_000_000 })
  await app.open(ORDER_PAGE)
  await cashier.tap('继续支付')
  await cashier.choose(/^余额支付/)
  const fen = Number((await cashier.amount.innerText()).match(/[\d.]+/)?.[0].replace('.', ''))
  await cashier.payFromWallet()
  await expect(app.top.getByText('支付成功')).toBeVisible()
  expect(await backend.control('assets')).toMatchObject({ balance: 1_000_000 - fen })
})

test.describe('a benefit', () => {
  type Checkout = { checkoutId: number; order: { id: number; payOrderId: number } }
  const DETAIL = '/pages/benefit/order-detail'
  const QUOTE = '/benefit/checkout/quote'

  test.beforeEach(async ({ app, backend }) => {
    const { checkoutId } = await backend.control<Checkout>('createBenefitCheckout')
    await app.open(`/pages/pay/index?orderType=benefit&checkoutId=${checkoutId}`)
  })

  test('is priced with a coupon, and stays one order when the first answer is lost', async ({
    app,
    backend,
    cashier,
    page,
  }) => {
    await cashier.choose(/^余额支付\s*余额/)
    await cashier.tap(/选择优惠券/)
    await app.top.getByRole('checkbox', { name: '生活通用券' }).click()
    await cashier.tap('确认')
    await expect(cashier.amount).toContainText('￥63.00')
    await expectAccessible(page)

    await backend.fail('/benefit/checkout/pay', { drop: true })
    await cashier.tap('立即支付')
    await expect(app.toast).toHaveText('服务暂不可用，请稍后重试')
    await expect(cashier.method(/^算力支付/)).toBeDisabled()
    await cashier.payFromWallet()
    await expect(page).toHaveURL(new RegExp(`${DETAIL}\\?payOrderId=`))
    expect(await backend.control('assets')).toEqual({ ...ASSETS, balance: 3700 })
  })

  for (const [method, quote] of Object.entries({
    支付宝支付: { paymentOptionId: 1, baseCashPrice: 6800, cashPrice: 6300 },
    算力支付: { paymentOptionId: 3, computeAmount: '70' },
  }))
    test(`is not paid by ${method} when the order costs more than its quote`, async ({
      app,
      backend,
      cashier,
      page,
    }) => {
      await cashier.choose(/^余额支付 \+/)
      await expect(cashier.button('立即支付')).toBeEnabled()
      await backend.fail(QUOTE, { answer: { code: 0, data: quote } })
      await app.top.getByRole('radio', { name: method }).first().click()
      await cashier.tap('立即支付')
      await expect(page).toHaveURL(new RegExp(`${DETAIL}\\?id=`))
      expect(await backend.calls(SUBMIT)).toEqual([])
      expect(await backend.control('assets')).toEqual(ASSETS)
    })

  test('that did not load is asked for again', async ({ backend, cashier, page }) => {
    await expect(cashier.button('立即支付')).toBeEnabled()
    await backend.fail('/benefit/checkout/get', { status: 500 })
    await page.reload()
    await cashier.tap('重新加载')
    await expect(cashier.button('立即支付')).toBeEnabled()
  })

  test('takes only the latest quote, and a failed one is asked for again by a tap', async ({
    app,
    backend,
    cashier,
    page,
  }) => {
    await expect(cashier.button('立即支付')).toBeEnabled()
    await backend.fail(QUOTE, { answer: { code: 0, data: { paymentOptionId: 1 } } })
    await cashier.choose(/^余额支付 \+/)
    await expect(app.toast).toHaveText('报价方案不一致，请重试')
    await expect(cashier.button('立即支付')).toBeDisabled()
    await cashier.choose(/^余额支付 \+/)
    await expect(cashier.button('立即支付')).toBeEnabled()

    await backend.fail(QUOTE, { delayMs: 1500 })
    const slowQuote = page.waitForRequest(`**${QUOTE}`)
    await cashier.choose(/^算力支付/)
    await cashier.choose(/^余额支付 \+/)
    await (await slowQuote).response()
    await expect(cashier.amount).toContainText('￥48.00 + 20.5 算力')
    await cashier.payFromWallet()
    await expect(page).toHaveURL(new RegExp(DETAIL))
    expect(await backend.control('assets')).toEqual({ ...ASSETS, balance: 5200, compute: '79.5' })
  })

  test('in compute alone is paid once the balance has been seen', async ({ app, backend, cashier, page }) => {
    await cashier.choose(/^算力支付/)
    await expect(cashier.amount).toContainText(/^72 算力/)
    await backend.fail('/member/user/get', { status: 500 })
    await cashier.tap('立即支付')
    await expect(app.toast).toHaveText('算力余额查询失败，请重试')
    await cashier.tap('立即支付')
    await expect(page).toHaveURL(new RegExp(`${DETAIL}\\?id=`))
    expect(await backend.control('assets')).toEqual({ ...ASSETS, compute: '28' })
  })

  test('order is paid in compute later by one tap, under one request number', async ({
    app,
    backend,
    cashier,
    page,
  }) => {
    const PAY = '/benefit/order/pay-compute'
    const { order } = await backend.control<Checkout>('createBenefitCheckout', { orderedWith: 3 })
    const address = `/pages/pay/index?orderType=benefit&benefitOrderId=${order.id}`
    await backend.fail('/benefit/order/get', { status: 500 })
    await app.open(address)
    await cashier.tap('重新加载')
    await backend.fail(PAY, { status: 500 })
    await cashier.tap('立即支付')
    await expect(page).toHaveURL(`${DETAIL}?id=${order.id}`)
    const [first, second] = await backend.calls(PAY)
    expect(second?.body).toEqual(first?.body)

    await app.open(address)
    await expect(page).toHaveURL(`${DETAIL}?id=${order.id}`)
    expect(await backend.control('assets')).toEqual({ ...ASSETS, compute: '28' })
  })

  test('order whose price has changed is shown instead of being paid', async ({ app, backend, cashier, page }) => {
    const { order } = await backend.control<Checkout>('createBenefitCheckout', { orderedWith: 1, couponId: 704 })
    await app.open(`/pages/pay/index?id=${order.payOrderId}`)
    await expect(app.top).toContainText(/现金金额¥68\.00\s*优惠券-¥5\.00\s*实付现金¥63\.00/)
    await expect(cashier.button('立即支付')).toBeEnabled()
    await backend.fail('/benefit/order/get-by-pay-order', { answer: { code: 0, data: { ...order, cashPrice: 6800 } } })
    await cashier.tap('立即支付')
    await expect(page).toHaveURL(`${DETAIL}?payOrderId=${order.payOrderId}`)
    expect(await backend.calls(SUBMIT)).toEqual([])
  })
})
