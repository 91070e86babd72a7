import { expect, it } from 'vitest'
import { addressForm } from './form'
import { importedForm, importQuery } from './imported'

const TREE = [
  { id: 33, name: '浙江省', children: [{ id: 3301, name: '杭州市', children: [{ id: 330106, name: '西湖区' }] }] },
]
const PERSON = { name: '周晓', mobile: '13800000021', detail: '文三路 90 号' }

it.each([
  ['浙江省', '杭州市', '西湖区', 330106, '浙江省 杭州市 西湖区'],
  ['浙江省', '杭州市', '下城区', 3301, '浙江省 杭州市 下城区'],
  ['浙江省', '杭州市', '', 3301, '浙江省 杭州市'],
  ['浙江', '杭州市', '西湖区', null, ''],
])('%s %s %s is region %s', (province, city, district, areaId, areaName) => {
  expect(importedForm(importQuery({ ...PERSON, province, city, district }), TREE)).toEqual({
    name: '周晓',
    mobile: '13800000021',
    detailAddress: '文三路 90 号',
    defaultStatus: false,
    areaId,
    areaName,
  })
})

it.each(['{"consignee":', 'null', '{"id":601,"defaultStatus":true}'])(
  '%s gives an empty form for a new address',
  json => {
    expect(importedForm(json, TREE)).toEqual(addressForm())
  },
)
