/*
 * Pins down the small pure functions that turn backend records and typed text into what the
 * manager pages show, from distances and levels to prices, transfers and bank accounts. The cases
 * are mostly tables of input and expected value, and they call the functions directly, without a
 * page or a backend. Much of their weight lies on odd input: empty text, null, a zero that must
 * count as a value, and fields that compete for one meaning.
 */
import { expect, test } from 'vitest'
import { bankAccountText, benefitAmountText } from './application'
import { grantableLevelIdOf, levelOf, subLevelsOf } from './levels'
import { formatManagerDistance, matchTip, noManagersText } from './nearby'
import { availableStock, figureText, firstSpecOf, payableText } from './stock'
import { subordinateView } from './subordinates'
import { counterpartOf, formatTransferTime } from './transfers'
import { LOOKUP_KINDS, lookupComplaint } from './verification'

// Decimals are cut off, not rounded: '9.96' reads 9.9km and 12.9 reads 12km, so no manager seems
// farther than they are.
test.each([
  [0, '0km'],
  [3, '3km'],
  [8.2, '8.2km'],
  ['9.96', '9.9km'],
  [12.9, '12km'],
  [null, '未找到定位'],
  ['far', '未找到定位'],
])('the distance %j reads %s', (km, text) => expect(formatManagerDistance(km)).toBe(text))

test('who declines to be located is told whether an earlier position has served', () => {
  expect(matchTip('cancelled', true)).toBe('本次定位未更新，已使用历史位置匹配附近店长')
  expect(matchTip('cancelled', false)).toBe('授权位置后可按距离匹配店长')
})

test.each([
  ['located', '附近暂未匹配到店长'],
  ['cached', '附近暂未匹配到店长'],
  ['failed', '暂无可用历史位置，请开启定位后重试'],
] as const)('no manager for a position that is %s reads %s', (status, text) => {
  expect(noManagersText(status)).toBe(text)
})

// Leading zeros are allowed in a UID as long as another digit follows: '010' passes, '000' does
// not. The length limits are tested on both sides, 20 and 21 digits, 18 and 19 characters.
test.each([
  ['UID', '', '请输入UID信息'],
  ['UID', '000', 'UID 只能输入正整数'],
  ['UID', '010', undefined],
  ['QQ', '1'.repeat(20), undefined],
  ['QQ', '1'.repeat(21), '请输入正确的 QQ 号'],
  ['QQ', '12a', '请输入正确的 QQ 号'],
  ['微信', 'w'.repeat(18), undefined],
  ['微信', 'w'.repeat(19), '微信号最长 18 个字符'],
])('as %s, "%s" gives %s', (name, text, complaint) => {
  // Comparing with a list of one also proves that exactly one kind bears the name; a renamed kind
  // would give an empty list and fail.
  const kinds = LOOKUP_KINDS.filter(kind => kind.name === name)
  expect(kinds.map(kind => lookupComplaint(kind, text))).toEqual([complaint])
})

// The code is read in any case and goes first; an empty one gives way to the number. An unknown
// code such as GOLD manages nobody.
test.each([
  [{ levelCode: 'l1' }, [2, 3]],
  [{ levelCode: '', level: 2 }, [3]],
  [{ levelCode: 'L3' }, []],
  [{ levelCode: 'GOLD' }, []],
])('%j manages the levels %j', (account, levels) => expect(subLevelsOf(levelOf(account))).toEqual(levels))

test('a grantable level is known by its code or by its name', () => {
  const grantable = [
    { targetLevelId: 8, levelCode: 'SILVER', levelName: ' 三级店长 ' },
    { targetLevelId: 9, targetLevelCode: 'L2' },
  ]
  expect([grantableLevelIdOf(2, grantable), grantableLevelIdOf(3, grantable)]).toEqual([9, 8])
})

test.each([
  ['199.90', '3', '599.7'],
  ['0.05', '20', '1'],
  [1234.5, '2', '2469'],
  ['199.90', '', '0'],
  ['1,234.5', '2', '2469'],
  ['199.90', '1.5', '0'],
  ['199.90', '1e3', '0'],
  [undefined, '3', '0'],
])('at %s, "%s" cards cost %s', (price, typed, text) => expect(payableText(price, typed)).toBe(text))

test('a price of 0 is a price', () => {
  expect(['1234.50', 0, '', undefined].map(figureText)).toEqual(['1,234.5', '0', '--', '--'])
})

test('the card type is the first that has an id, and the stock is summed only when the record does not tell it', () => {
  // The first record is passed over although it has an amount, because it has no id. In the
  // second, the outer id 7 wins over the nested 8.
  const records = [{ powerAmountPerCard: 50 }, { specVersionId: 7, currentSpec: { id: 8, powerAmount: '100' } }]
  expect(firstSpecOf(records)).toEqual({ id: 7, powerAmountPerCard: '100' })

  // An available quantity of 0 is an answer, so the 9 beside it is not used: 0 + 4 + 0 = 4.
  const entries = [{ availableQuantity: 0, quantity: 9 }, { quantity: 4 }, {}]
  expect([availableStock({}, entries), availableStock({ powerCardAvailableQuantity: 0 }, entries)]).toEqual([4, 0])
})

/**
 * Built from local time, so the expected text holds in any time zone. Month 5 is June here, while
 * the array form below counts June as 6.
 */
const MOMENT = new Date(2024, 5, 5, 9, 3, 7).getTime()

test.each([
  [[2024, 6, 5, 9, 3, 7]],
  [MOMENT],
  [MOMENT / 1000],
  [String(MOMENT)],
  [' 2024-06-05 09:03:07'],
  ['2024-06-05T09:03:07'],
])('the transfer time %j', time => expect(formatTransferTime(time)).toBe('6.5 09：03：07'))

test.each([[undefined], [''], ['soon'], [[2024]]])('%j is no transfer time', time =>
  expect(formatTransferTime(time)).toBe('--'),
)

// An empty id counts as absent. An inbound transfer without a sender gives '--', never its
// receiver 6.
test.each([
  [{ counterpartyUserId: '', userId: 5, toUserId: 6 }, 5],
  [{ direction: 'inbound', fromManagerId: 7, toUserId: 6 }, 7],
  [{ fromUserId: 7, receiverUserId: 6 }, 6],
  [{ direction: 'INBOUND', toUserId: 6 }, '--'],
])('the counterpart of %j is %s', (transfer, id) => expect(counterpartOf(transfer)).toBe(id))

test.each([
  [{ memberUserId: 5 }, '已生效', 5],
  [{ managerStatus: 'REJECTED', authorizationStatus: 'ACCEPTED', granteeUserId: 5, uid: 888 }, '已驳回', 888],
  [{ authorizationStatus: 'FROZEN' }, 'FROZEN', '--'],
])('the subordinate %j', (entry, text, id) =>
  expect(subordinateView({ id: 1, ...entry })).toMatchObject({ status: { text }, fields: { 用户ID: id } }),
)

test('the application page trims an amount and regroups a bank account', () => {
  expect(['5000.00', '12.50', '10', '100.0', undefined].map(benefitAmountText)).toEqual([
    '5000',
    '12.5',
    '10',
    '100',
    '0',
  ])
  // Spaces are dropped before the digits are grouped in fours; nineteen digits leave a last group
  // of three.
  expect(['99 001202 6000', '9900120260000168036', undefined].map(bankAccountText)).toEqual([
    '9900 1202 6000',
    '9900 1202 6000 0168 036',
    '',
  ])
})
