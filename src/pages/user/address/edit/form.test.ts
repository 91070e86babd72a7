import { expect, test } from 'vitest'
import { useForm } from '@/tamsel/composables/use-form'
import { ADDRESS_RULES, addressDraft, addressForm } from './form'

test.each([
  ['name', '  ', '请输入收货人姓名'],
  ['mobile', '', '请输入手机号'],
  ['mobile', '1380013', '手机号码格式不正确'],
  ['mobile', ' 13800138000 ', undefined],
  ['areaName', '', '请选择您的位置'],
  ['detailAddress', '\n', '请输入详细地址'],
] as const)('%s %j: %s', (field, text, error) => {
  const { form, errors, validate } = useForm(addressForm, ADDRESS_RULES)
  form[field] = text
  validate()
  expect(errors.value[field]).toBe(error)
})

test.each([
  [{ areaId: ' 330106 ', defaultStatus: '1' }, 330106, true],
  [{ areaId: '', defaultStatus: 'false' }, null, false],
  [{ areaId: '西湖区', defaultStatus: 0 }, null, false],
  [{ areaId: 2 ** 53, defaultStatus: 'true' }, null, true],
])('the stored %j is saved as region %j, default %j', (stored, areaId, defaultStatus) => {
  const form = { ...addressForm({ ...stored, areaName: '浙江省 杭州市 西湖区' }), name: ' 张三 ' }
  expect(addressDraft(form)).toEqual({ name: '张三', mobile: '', detailAddress: '', areaId, defaultStatus })
})
