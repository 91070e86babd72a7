import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { normalizeRechargeAccount } from '@/biz/recharge/account'
import { messages } from '@/kit/messages/state'
import type { RechargeProduct } from '@/tamsel/api/recharge'
import { useOrderStore } from '@/tamsel/stores/order'
import { useUserStore } from '@/tamsel/stores/user'
import { phoneProducts, tileOf, unitGroups } from './products'
import { useAccountBook } from './use-account-book'
import { useElectricForm } from './use-electric-form'
import { usePhoneForm } from './use-phone-form'

const backend = useStandIn()

const PLACE = { province: '广东省', city: '佛山市', area: '顺德区' }
const REPEAT = {
  ...PLACE,
  orderType: 1,
  account: '0319',
  cardType: '南方电网',
  accountType: '企事业',
  identityLast: '08152X',
}

async function opened<Form>(use: () => Form) {
  const { result } = inPage(use)
  await backend.settled()
  return result
}

test('only what is on sale is offered, by kind and by unit', () => {
  const products = [
    { id: 1, type: 1, carrier: '南方电网', denomination: 100 },
    { id: 2, denomination: 50 },
    { id: 3, type: 1, denomination: 200, status: 1 },
    { id: 4, type: 1 },
    { id: 5, type: '2', name: '100元话费' },
  ] as RechargeProduct[]
  const units = unitGroups(products).map(unit => [unit.typeName, ...unit.products.map(({ id }) => id)])
  expect(units).toEqual([
    ['南方电网', 1],
    ['国家电网', 2],
  ])
  expect(phoneProducts(products).map(tileOf)).toMatchObject([{ id: 5, amountText: '100' }])
})

test('phone products load at the start, for each newly completed number, and for a cleared field', async () => {
  const form = await opened(usePhoneForm)
  const loads = []
  for (const typed of ['138', '13800138000', '138 0013 8000', '1380013800', '13800138000', '']) {
    form.enter(typed)
    await backend.settled()
    loads.push((await backend.calls('/recharge/product/list')).length)
  }
  expect(loads).toEqual([1, 2, 2, 2, 3, 4])
})

test('the chosen amount outlasts the load that a completed number brings', async () => {
  const form = await opened(usePhoneForm)
  form.chooseTile(3)
  const chosen = form.tiles[3]
  form.enter('13800138000')
  await backend.settled()
  expect(form.tiles[form.selected]).toEqual(chosen)
})

test('a login brings the history chips, each with its own number, and keeps the products', async () => {
  const form = await opened(usePhoneForm)
  await backend.signIn()
  await backend.settled()
  expect(form.chips.map(chip => chip.shortRemark)).toEqual(expect.arrayContaining(['妈妈', '老家爸*', '*000']))
  expect(await backend.calls('/recharge/product/list')).toHaveLength(1)
  for (const chip of form.chips) {
    form.chooseChip(chip)
    expect(form.mobile).toBe(chip.phone)
  }
  expect(new Set(form.chips.map(({ phone }) => phone)).size).toBe(3)
})

test('the chosen chip stays marked when the history comes in another order, but not for the next member', async () => {
  await backend.signIn()
  const { result: form, cover, uncover } = inPage(usePhoneForm)
  await backend.settled()
  const [first, second] = form.chips
  if (!first || !second) throw new Error('There are not two chips')
  form.chooseChip(first)
  cover()
  const list = [second, first].map(({ phone }) => ({ rechargeAccount: phone }))
  await backend.fail('/recharge/user-phone-record/list', { answer: { code: 0, data: { list } }, times: 2 })
  uncover()
  await backend.settled()
  expect([form.quickIndex, form.mobile]).toEqual([1, first.phone])

  await backend.signIn(10002)
  await backend.settled()
  expect([form.chips.length, form.quickIndex]).toEqual([2, -1])
})

test('a repeated electricity order waits for the units, and a submission leaves the form as it is', async () => {
  const { result: form } = inPage(useElectricForm)
  form.applyRepeatDraft(REPEAT)
  await backend.settled()
  expect(form.submit()).toBe(true)
  const draft = {
    ...PLACE,
    ordertype: 1,
    id: 7201,
    noramlPrice: 95,
    cardType: '南方电网',
    type: '2',
    typeName: '企事业',
  }
  expect(useOrderStore().orderData).toMatchObject({ ...draft, account: '0319', identityLast: '08152X', phone: '' })

  form.entry.account = '0320'
  expect(useOrderStore().orderData?.account).toBe('0319')
  form.submit()
  expect(useOrderStore().orderData).toMatchObject({ ...draft, account: '0320' })
  expect(form.history.map(({ account }) => account)).toEqual(['0320', '0319'])
  expect(JSON.stringify(localStorage)).not.toContain('08152X')
})

test('the next member meets nothing of the former one, who finds their history again', async () => {
  const user = useUserStore()
  const order = useOrderStore()
  async function changeTo(memberId: number) {
    user.logout()
    await backend.signIn(memberId)
    await user.getInfo()
  }
  await changeTo(10001)
  const form = await opened(useElectricForm)
  form.applyRepeatDraft(REPEAT)
  form.submit()

  await changeTo(10002)
  expect([form.entry.account, form.entry.identityLast, order.orderData]).toEqual(['', '', undefined])
  expect(form.history).toEqual([])
  form.applyRepeatDraft({ ...REPEAT, account: '0320' })
  form.submit()

  await changeTo(10001)
  expect((await opened(useElectricForm)).history).toMatchObject([{ account: '0319' }])
  await changeTo(10002)
  expect(form.history).toMatchObject([{ account: '0320' }])
})

test('a repeated order whose products failed to load is not filled in again, for its member or the next', async () => {
  await backend.signIn()
  await backend.fail('/recharge/product/list', { status: 500 })
  const form = await opened(useElectricForm)
  form.applyRepeatDraft(REPEAT)
  expect(form.entry).toMatchObject({ account: '0319', carrier: '南方电网', identityLast: '08152X' })
  form.entry.account = '0320'
  await form.products.reload()
  expect(form.entry).toMatchObject({ account: '0320', carrier: '南方电网', identityLast: '08152X' })
  expect(form.unit?.typeName).toBe('南方电网')

  await backend.fail('/recharge/product/list', { status: 500 })
  const other = await opened(useElectricForm)
  other.applyRepeatDraft(REPEAT)
  await backend.signIn(10002)
  await other.products.reload()
  expect(other.entry).toMatchObject({ account: '', identityLast: '', province: '' })
})

test('an account that is submitted before the member record has come is its member’s alone', async () => {
  await backend.signIn()
  const form = await opened(useElectricForm)
  form.applyRepeatDraft(REPEAT)
  expect([useUserStore().userInfo.id, form.submit()]).toEqual([undefined, true])
  await backend.signIn(10002)
  expect((await opened(useElectricForm)).history).toEqual([])
})

test('an unknown unit is refused in a saved account, and replaced in a repeated order', async () => {
  const form = await opened(useElectricForm)
  form.applyAccount(normalizeRechargeAccount({ ...PLACE, type: 1, account: '1', carrier: '蒙西电网' }))
  expect([backend.toast(), form.entry.account]).toEqual(['该账户的缴费单位暂不可用，请重新选择', ''])

  form.applyRepeatDraft({ ...REPEAT, cardType: '蒙西电网', accountType: '2' })
  expect(form.entry).toMatchObject({ account: '0319', carrier: '国家电网', paymentType: '1' })
  expect(form.tiles[form.selected]?.amountText).toBe('200')
})

test('the check code of a repeated order outlasts a unit that is replaced once the units are here', async () => {
  const form = inPage(useElectricForm).result
  form.applyRepeatDraft({ ...REPEAT, cardType: '' })
  await backend.settled()
  expect(form.entry).toMatchObject({ account: '0319', carrier: '国家电网', identityLast: '08152X' })
})

test('the check code stays until another unit or a saved account is chosen', async () => {
  const form = await opened(useElectricForm)
  const [unit, other] = form.units
  if (!unit || !other) throw new Error('There are not two units')
  form.entry.identityLast = '08152X'
  form.chooseUnit(unit)
  expect(form.entry.identityLast).toBe('08152X')
  form.chooseUnit(other)
  expect(form.entry.identityLast).toBe('')

  form.entry.identityLast = '08152X'
  form.applyAccount(normalizeRechargeAccount({ ...PLACE, type: 1, account: '0320', carrier: other.typeName }))
  expect([form.entry.account, form.entry.identityLast]).toEqual(['0320', ''])
})

test('a saved remark is cleared only once the list has confirmed it', async () => {
  await backend.signIn()
  const book = await opened(() => useAccountBook(2, () => ({ account: '13900001111' })))
  book.form.remark = ' Office '
  await backend.fail('/recharge/account/list', { answer: { code: 9, msg: '' } })
  await book.save()
  expect(backend.toast()).toBe('保存请求成功，列表回读失败，请重试确认')
  expect([book.form.remark, book.loadError]).toEqual([' Office ', '常用账户读取失败'])

  await book.save()
  expect([backend.toast(), book.form.remark]).toEqual(['已保存', ''])
  book.keyword = 'office'
  expect(book.entries).toMatchObject([{ account: '13900001111', remark: 'Office' }])
})

test('a saved account is paid to its own unit and with its own payment type, whatever was chosen', async () => {
  const form = await opened(useElectricForm)
  const saved = { ...PLACE, type: 1, account: '0320', carrier: '南方电网', paymentType: '3' }
  expect(form.unit?.typeName).not.toBe(saved.carrier)
  form.applyAccount(normalizeRechargeAccount(saved))
  expect(form.entry).toMatchObject({ ...PLACE, account: '0320', carrier: '南方电网', paymentType: '3' })
  expect(form.unit?.typeName).toBe('南方电网')
})

test('a phone is topped up only at a price that has been read', async () => {
  const form = await opened(usePhoneForm)
  form.enter('13800138000')
  expect([form.submit(), backend.toast()]).toEqual([false, '套餐加载中，请稍候'])
  await backend.settled()
  expect(form.submit()).toBe(true)
})

test('the name of a phone’s holder goes along, for the operator to check', async () => {
  const form = await opened(usePhoneForm)
  form.enter('13800138000')
  await backend.settled()
  form.submit()
  form.nameHolder('林知夏')
  expect(useOrderStore().orderData).toMatchObject({ rechargeRealName: '林知夏', needRechargeRealNameVerify: true })
})

test('a remark that is refused stays to be saved again', async () => {
  await backend.signIn()
  const book = await opened(() => useAccountBook(2, () => ({ account: '13900001111' })))
  book.form.remark = 'Office'
  await backend.fail('/recharge/account/save', { answer: { code: 9, msg: '常用账户已满' } })
  await book.save()
  expect([backend.toast(), book.form.remark]).toEqual(['常用账户已满', 'Office'])
})

test('a saved account whose removal is declined stays', async () => {
  await backend.signIn()
  const book = await opened(() => useAccountBook(2, () => undefined))
  const removal = book.remove(normalizeRechargeAccount({ id: 1, type: 2, account: '13900001111' }))
  messages.questions[0]?.dismiss()
  await removal
  expect(await backend.calls('/recharge/account/delete')).toEqual([])
})
