import { expect, test, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { $platform } from '@/tamsel/platform'
import type { UpdateCheckResult } from '@/tamsel/platform/update/check-result'
import { checkAppUpdateFromNotice } from './update-check'

const backend = useStandIn()
const phone = useSimulatedPhone()

test.each<[UpdateCheckResult, string | undefined]>([
  [{ status: 'latest' }, '当前已是最新版本'],
  [{ status: 'unsupported' }, '当前平台无需更新'],
  [{ status: 'failed', message: '商店暂时无法访问' }, '商店暂时无法访问'],
  [{ status: 'update-found', message: '发现新版本' }, undefined],
])('a check that ends in %j is told as %j', async (result, text) => {
  vi.spyOn($platform, 'checkUpdate').mockResolvedValue(result)
  await checkAppUpdateFromNotice()
  expect(backend.toast()).toBe(text)
})

test('a plain browser always has the newest version', async () => {
  phone.set('platform', 'H5')
  vi.spyOn($platform, 'checkUpdate').mockResolvedValue({ status: 'unsupported' })
  await checkAppUpdateFromNotice()
  expect(backend.toast()).toBe('Web版会自动保持最新')
})
