import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import type { BenefitFormField } from '@/tamsel/api/benefit'
import { useUserStore } from '@/tamsel/stores/user'
import { benefitFormValues, validateBenefitForm } from './form'
import { useBenefitCheckout } from './use-benefit-checkout'

const backend = useStandIn()
const CREATE = '/benefit/checkout/create'

// Values are trimmed first: two spaces leave a required field empty, and three characters between
// spaces are still over a limit of 2. An optional phone may stay empty, but an unsupported type is
// a fault even then. The option's value is the number 1 and still matches the text.
test.each<[Partial<BenefitFormField>, string, string | undefined]>([
  [{ type: 'DATE' }, '', '商品资料配置暂不支持，请联系客服'],
  [{ required: true }, '  ', '请填写账号'],
  [{ type: 'PHONE' }, '', undefined],
  [{ type: 'PHONE' }, '12812345678', '请填写正确的账号'],
  [{ maxLength: 2 }, ' 一二三 ', '账号最多2字'],
  [{ type: 'SELECT', options: [{ label: '一', value: 1 as never }] }, '1', undefined],
  [{ type: 'SELECT', options: [] }, '1', '请选择有效的账号'],
])('the field %j holding "%s" says %s', (field, value, text) =>
  expect(validateBenefitForm([{ key: 'a', label: '账号', type: 'TEXT', ...field }], { a: value })?.text).toBe(text),
)

test('a retry carries the same number, and every change of the form makes a new one', async () => {
  await backend.signIn()
  const { values, isAgreed, submitBenefitCheckout } = inPage(() => useBenefitCheckout({ id: '2', skuId: '21' })).result
  await backend.settled()
  // Fails all three sends below, so each comes from a form whose checkout was never made.
  await backend.fail(CREATE, { status: 429, times: 3 })
  values.phone = '13800138000'
  isAgreed.value = true
  await submitBenefitCheckout()
  await submitBenefitCheckout()
  // Changed and put straight back: the third send carries the same values as the first, yet a new
  // number, because each change counts when it is made.
  values.phone = '1380013800'
  values.phone = '13800138000'
  await submitBenefitCheckout()

  const [first, retry, changed] = (await backend.calls(CREATE)).map(
    ({ body }) => (body as { requestId: string }).requestId,
  )
  expect([retry === first, changed === first]).toEqual([true, false])
})

test('a session that has ended is left to the login popup', async () => {
  await backend.signIn()
  const { values, isAgreed, submitBenefitCheckout } = inPage(() => useBenefitCheckout({ id: '2', skuId: '21' })).result
  await backend.settled()
  values.phone = '13800138000'
  isAgreed.value = true
  // The refresh fails too, so the 401 below cannot be mended with a new token and the session
  // ends.
  await backend.fail('/member/auth/refresh-token', { answer: { code: 1, msg: '' } })
  await backend.fail(CREATE, { answer: { code: 401, msg: '' } })
  await submitBenefitCheckout()
  expect([useUserStore().isLogin, backend.toast()]).toEqual([false, undefined])
})

test('a product that could not be read is read when the page shows again, and then no more', async () => {
  await backend.signIn()
  await backend.fail('/benefit/product/get')
  const { result, cover, uncover } = inPage(() => useBenefitCheckout({ id: '2', skuId: '21' }))
  // The first show after the failure reads again. The shows after that find the product ready,
  // which leaves two reads in all.
  for (const status of ['failed', 'ready', 'ready']) {
    await backend.settled()
    expect(result.chosen.status).toBe(status)
    cover()
    uncover()
  }
  expect(await backend.calls('/benefit/product/get')).toHaveLength(2)
})

test('nothing is bought at a price that is not valid', async () => {
  await backend.signIn()
  const page = inPage(() => useBenefitCheckout({ id: '2', skuId: '21' })).result
  await backend.settled()
  // Changes the loaded SKU in place, so the form is sound and agreed to, and the price alone stops
  // the submit.
  Object.assign(page.chosen.data?.sku ?? {}, { paymentMode: 'AUCTION' })
  page.values.phone = '13800138000'
  page.isAgreed.value = true
  await page.submitBenefitCheckout()
  expect(await backend.calls(CREATE)).toEqual([])
})

test('the next member finds neither the account nor the agreement of the one before', async () => {
  await backend.signIn()
  const { values, isAgreed } = inPage(() => useBenefitCheckout({ id: '2', skuId: '21' })).result
  await backend.settled()
  values.phone = '13800138000'
  isAgreed.value = true
  await useUserStore().logout()
  await backend.settled()
  // The key stays with an empty text, as signing out blanks each value and does not delete it.
  expect([values.phone, isAgreed.value]).toEqual(['', false])
})

test('each field goes out under its own name, and what the product does not ask for stays here', () => {
  const fields = ['phone', 'area'].map(key => ({ key, label: key, type: 'TEXT' }))
  expect(benefitFormValues(fields, { old: 'x', area: ' 杭州 ', phone: '138' })).toEqual({ phone: '138', area: '杭州' })
})
