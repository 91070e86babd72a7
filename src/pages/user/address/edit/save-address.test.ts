import { expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { getAddressList } from '@/tamsel/api/member/address'
import { addressForm } from './form'
import { addressSaver } from './save-address'

const backend = useStandIn()
const CREATE = '/member/address/create'
const NEW = { name: '张三', mobile: '13800138000', areaId: 110105, areaName: '北京市 北京市 朝阳区' }

test.each([
  ['was lost', { drop: true }],
  ['never came, as the address never arrived', { status: 0 }],
])('an address whose answer %s is saved once, as it was corrected', async (_, fault) => {
  await backend.signIn()
  const before = await granted(getAddressList())
  const save = addressSaver()
  const form = addressForm({ ...NEW, detailAddress: '望湖路18号' })
  await backend.fail(CREATE, fault)
  expect(await save(form)).toBe(false)

  form.detailAddress = '望湖路19号'
  await backend.fail('/member/address/list', { answer: { code: 500, msg: '系统繁忙' } })
  expect([await save(form), await save(form)]).toEqual([false, true])
  const added = (await granted(getAddressList())).filter(({ id }) => !before.some(known => known.id === id))
  expect(added).toMatchObject([{ name: '张三', detailAddress: '望湖路19号' }])
})
