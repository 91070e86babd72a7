import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { submitOrder, submitPersonalQrProof } from '@/tamsel/api/pay/order'
import { usePaymentProof } from './use-payment-proof'

const backend = useStandIn()
const [FIRST, SECOND] = ['https://img.voltara.example/1.png', 'https://img.voltara.example/2.png']

test('a new proof that got no answer is a failure and leaves the old review; one that is taken replaces it, and stays', async () => {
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

  await backend.fail('/pay/order/personal-qr/audit')
  await proof.read(id)
  expect(proof.audit.proofUrl).toBe(SECOND)
})
