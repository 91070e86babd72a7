import { beforeEach, expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserLookup } from './use-user-lookup'
import { readUserLookup } from './user-lookup'

const LOOKUP = '/member/user/exact-query'
const backend = useStandIn()

beforeEach(() => backend.signIn())

test.each([
  [
    { id: 7, userId: 8, uid: 9, displayId: 666 },
    { userId: 7, displayUserId: 666, nickname: '', identity: '普通用户' },
  ],
  [
    { memberUserId: 9, name: '阿岚', headImgUrl: 'a.png' },
    { userId: 9, displayUserId: 9, nickname: '阿岚', avatar: 'a.png' },
  ],
  [
    { uid: 5, nickname: '', name: '阿岚', isStoreManager: true },
    { nickname: '', identity: '店长' },
  ],
  [{ id: 5, storeManager: false, isStoreManager: true }, { identity: '普通用户' }],
])('the record %j reads as %j', (record, expected) => {
  expect(readUserLookup(record)).toMatchObject(expected)
})

test.each([
  ['  ', undefined, '请输入用户ID'],
  ['404', undefined, '未查询到该用户'],
  ['10002', { id: 0, userId: 10002 }, '用户信息缺少用户ID'],
])('"%s" answered by %j finds nobody: %s', async (keyword, data, complaint) => {
  if (data) await backend.fail(LOOKUP, { answer: { code: 0, data } })
  const lookup = inPage(useUserLookup).result
  lookup.keyword = keyword
  await lookup.verify()
  expect([lookup.user, lookup.isVerifying, backend.toast()]).toEqual([undefined, false, complaint])
})

test('a lookup that fails does not say that there is no such user', async () => {
  await backend.fail(LOOKUP, { status: 500 })
  const lookup = inPage(useUserLookup).result
  lookup.keyword = '10002'
  await lookup.verify()
  expect([lookup.user, lookup.isVerifying, lookup.fault]).toEqual([undefined, false, ''])
})

test('the late answer for one id does not become the receiver once another is typed', async () => {
  const lookup = inPage(useUserLookup).result
  lookup.keyword = '10002'
  const late = lookup.verify()
  lookup.keyword = ' 13800000003 '
  await late
  expect(lookup.user).toBeUndefined()

  await lookup.verify()
  expect(lookup.user).toMatchObject({ userId: 10003, nickname: '阿岚' })
  lookup.keyword = '1380000000'
  expect(lookup.user).toBeUndefined()
})
