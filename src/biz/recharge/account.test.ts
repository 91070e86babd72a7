import { expect, test } from 'vitest'
import { dedupeRechargeAccounts, maskRechargeAccount, normalizePhone, validateRechargeAccount } from './account'

const METER = { type: 1, account: '3301', province: '浙江省', city: '杭州市', carrier: '国家电网', paymentType: 2 }

test.each([
  [{ type: 3 }, '账户类型无效'],
  [{ type: '2', account: ' 13800138000 ' }, ''],
  [{ type: 2, account: '12800138000' }, '请先填写正确的手机号'],
  [METER, ''],
  [{ ...METER, account: '1'.repeat(31) }, '请先填写正确的缴费户号'],
  [{ ...METER, city: '' }, '请先选择完整充值地区'],
  [{ ...METER, carrier: null }, '请先选择缴费单位和类型'],
  [{ ...METER, paymentType: '4' }, '请先选择缴费单位和类型'],
])('%j is judged "%s"', (account, fault) => {
  expect(validateRechargeAccount(account)).toBe(fault)
})

test.each(['138 0013-8000 12', '+86 138 0013 8000'])('the pasted number %s keeps its eleven digits', pasted => {
  expect(normalizePhone(pasted)).toBe('13800138000')
})

test('a stored history is cleaned to five different accounts', () => {
  const stored = [' 1 ', null, { account: '1', remark: 'later' }, { type: 2, account: 2 }, {}, '3', '4', '5', '6']
  const accounts = dedupeRechargeAccounts(stored)
  expect(accounts.map(({ account }) => account)).toEqual(['1', '2', '3', '4', '5'])
  expect(accounts.slice(0, 2)).toMatchObject([{ remark: '', paymentType: '1' }, { type: 1 }])
  expect(dedupeRechargeAccounts('broken')).toEqual([])
})

test.each([
  ['13800138000', '138****8000'],
  ['138****8000', '138****8000'],
  ['123456', '1****6'],
  ['1234', '****'],
  [undefined, '--'],
])('%s is masked as %s', (account, masked) => {
  expect(maskRechargeAccount(account)).toBe(masked)
})
