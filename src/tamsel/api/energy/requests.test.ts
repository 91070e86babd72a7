import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { getAccountList } from './asset'
import { receiveUserOrder } from './power-card'
import { burn, snapshot } from './quantum'

const backend = useStandIn()

test("a caller's options replace the default login check as a whole", async () => {
  await expect(getAccountList()).rejects.toBeUndefined()
  expect(await backend.calls()).toEqual([])

  await expect(getAccountList({ showLoading: false })).rejects.toMatchObject({ code: 401 })
  expect(await backend.calls()).toMatchObject([{ path: '/energy/asset/account/list' }])
})

test('a receipt names its order in the query of a PUT', async () => {
  await backend.signIn()
  await receiveUserOrder(31)

  const [call] = await backend.calls('/energy/power-card/user-order/receive')
  expect(call).toMatchObject({ method: 'PUT', query: { id: '31' } })
  expect(call?.body).toEqual({})
})

test('quantum failures reach the caller without a toast', async () => {
  const refusal = { code: 1015000001, msg: '电池不足', data: null }
  await backend.signIn()
  await backend.fail('/energy/quantum/burn', { answer: refusal })
  await backend.fail('/energy/quantum/snapshot', { status: 0, times: 9 })

  expect(await burn({ amount: '5', requestNo: 'q-1' })).toEqual(refusal)
  expect(await snapshot()).toBe(false)
  expect(backend.toast()).toBeUndefined()
})
