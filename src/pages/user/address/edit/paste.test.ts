import { expect, test, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { getClipboardText } from '@/kit/clipboard'
import { addressForm } from './form'
import { applyRecognizedAddress } from './paste'

vi.mock('@/kit/clipboard')

const backend = useStandIn()
const STORED = { name: '林先生', detailAddress: '竹影巷7号', areaId: 330106, areaName: '浙江省 杭州市 西湖区' }

test.each([
  ['上海市漕溪北路1号', { ...STORED, detailAddress: '漕溪北路1号', areaId: null, areaName: '' }],
  ['王五 13900139000 上海', { ...STORED, name: '王五' }],
])('%j over a stored address leaves no street in a district of another', async (text, expected) => {
  vi.mocked(getClipboardText).mockResolvedValue(text)
  const form = addressForm(STORED)
  await applyRecognizedAddress(form)
  expect(backend.toast()).toBe('已填入，请手动选择省市区')
  expect(form).toMatchObject(expected)
})
