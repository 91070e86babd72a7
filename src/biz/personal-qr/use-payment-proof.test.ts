import { expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { submitOrder, submitPersonalQrProof } from '@/tamsel/api/pay/order'
import { useUserStore } from '@/tamsel/stores/user'
import { usePaymentProof } from './use-payment-proof'

const SUBMIT = '/pay/order/personal-qr/submit-proof'
const backend = useStandIn()
const [FIRST = '', SECOND = '', THIRD = ''] = [1, 2, 3].map(number => `https://img.voltara.example/${number}.png`)

function upload(url: string) {
  let end = () => {}
  const picture = new Promise<string>(resolve => (end = () => resolve(url)))
  return { picture, end }
}

async function payByTransfer() {
  const { id } = await backend.control<{ id: number }>('createPayOrder')
  await granted(submitOrder({ id, channelCode: 'personal_qr', channelExtras: {} }))
  await granted(submitPersonalQrProof({ payOrderId: id, paymentProofUrl: FIRST }))
  return id
}

async function pageOf(id: number) {
  const { result: proof, close } = inPage(() => usePaymentProof())
  await proof.read(id)
  return { proof, close }
}

test('a new proof that never arrived leaves the old review; one that is taken replaces it, also when its answer was lost', async () => {
  await backend.signIn()
  const id = await payByTransfer()
  const onReplaced = vi.fn()
  const { result: proof } = inPage(() => usePaymentProof(onReplaced))
  await proof.read(id)
  const state = () => [backend.toast(), proof.audit.proofUrl, onReplaced.mock.calls.length]

  await backend.fail(SUBMIT)
  await proof.replace(Promise.resolve(SECOND))
  expect(state()).toEqual(['提交失败，请稍后重试', FIRST, 0])
  await proof.replace(Promise.resolve(SECOND))
  expect(state()).toEqual(['已重新提交，等待审核', SECOND, 1])

  await backend.fail(SUBMIT, { drop: true })
  await proof.replace(Promise.resolve(THIRD))
  expect(state()).toEqual(['已重新提交，等待审核', THIRD, 2])

  await backend.fail('/pay/order/personal-qr/audit')
  await proof.read(id)
  expect(proof.audit.proofUrl).toBe(THIRD)
})

test('a proof whose page was left during the upload is taken for its own order', async () => {
  await backend.signIn()
  const [id, another] = [await payByTransfer(), await payByTransfer()]
  const left = await pageOf(id)
  const { picture, end } = upload(SECOND)
  const replaced = left.proof.replace(picture)
  await left.proof.read(another)
  left.close()
  end()
  await replaced
  const [{ proof }, { proof: other }] = [await pageOf(id), await pageOf(another)]
  expect([backend.toast(), proof.audit.proofUrl, other.audit.proofUrl]).toEqual(['已重新提交，等待审核', SECOND, FIRST])
})

test('a proof is submitted although its member’s record has loaded only during the upload', async () => {
  await backend.signIn()
  const id = await payByTransfer()
  const user = useUserStore()
  user.$patch({ memberId: undefined })
  const { proof } = await pageOf(id)
  const { picture, end } = upload(SECOND)
  const replaced = proof.replace(picture)
  await user.getInfo()
  end()
  await replaced
  expect(proof.audit.proofUrl).toBe(SECOND)
})

test('a proof that arrives late replaces no later one, and is not sent by another member', async () => {
  await backend.signIn()
  const id = await payByTransfer()
  const left = await pageOf(id)
  const [early, late] = [upload(SECOND), upload(SECOND)]
  const replaced = left.proof.replace(early.picture)
  left.close()
  const { proof } = await pageOf(id)
  await proof.replace(Promise.resolve(THIRD))
  early.end()
  await replaced
  await proof.read(id)
  expect(proof.audit.proofUrl).toBe(THIRD)

  const sent = (await backend.calls(SUBMIT)).length
  const refused = proof.replace(late.picture)
  await backend.signIn(10003)
  late.end()
  await refused
  expect(await backend.calls(SUBMIT)).toHaveLength(sent)
})
