import { expect, test, vi } from 'vitest'
import { type BenefitOrder, payCompute } from '@/tamsel/api/benefit'
import { useComputePayment } from './use-compute-payment'

vi.mock('@/tamsel/api/benefit', async original => ({ ...(await original<object>()), payCompute: vi.fn() }))
vi.mock('@/biz/benefit/payment', async original => ({
  ...(await original<object>()),
  benefitComputePayRequest: (_order: unknown, _isConfirmed: boolean, requestId: string) => ({ requestId }),
}))

test('the retry of a lost payment carries the first number, though the order has a newer version', async () => {
  const pay = useComputePayment()
  vi.mocked(payCompute).mockRejectedValueOnce(new Error('lost'))
  await expect(pay({ id: 7, version: 1 } as BenefitOrder)).rejects.toThrow('lost')
  await pay({ id: 7, version: 2 } as BenefitOrder)
  const [first, retry] = vi.mocked(payCompute).mock.calls.map(([{ requestId }]) => requestId)
  expect([first, retry]).toEqual([expect.stringMatching(/^benefit-/), first])
})
