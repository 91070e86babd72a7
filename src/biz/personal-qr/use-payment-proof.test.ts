import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { submitOrder, submitPersonalQrProof } from '@/tamsel/api/pay/order'
import { usePaymentProof } from './use-payment-proof'

const backend = useStandIn()
const [FIRST = '', SECOND = '', THIRD = ''] = [1, 2, 3].map(number => `https://img.voltara.example/${number}.png`)

test('a new proof that never arrived leaves the old review; one that is taken replaces it, also when its answer was lost', async () => {
  await backend.signIn()
  const { id } = await backend.control<{ id: number }>('createPayOrder')
  await granted(submitOrder({ id, channelCode: 'personal_qr', channelExtras: {} }))
  await granted(submitPersonalQrProof({ payOrderId: id, paymentProofUrl: FIRST }))
  const onReplaced = vi.fn()
  const { result: proof } = inPage(() => usePaymentProof(onReplaced))
  await proof.read(id)
  const state = () => [backend.toast(), proof.audit.proofUrl, onReplaced.mock.calls.length]

  await backend.fail('/pay/order/personal-qr/submit-proof')
  await proof.replace(SECOND)
  expect(state()).toEqual(['提交失败，请稍后重试', FIRST, 0])
  await proof.replace(SECOND)
  expect(state()).toEqual(['已重新提交，等待审核', SECOND, 1])

  await backend.fail('/pay/order/personal-qr/submit-proof', { drop: true })
  await proof.replace(THIRD)
  expect(state()).toEqual(['已重新提交，等待审核', THIRD, 2])

  await backend.fail('/pay/order/personal-qr/audit')
  await proof.read(id)
  expect(proof.audit.proofUrl).toBe(THIRD)
})
