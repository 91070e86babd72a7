/*
 * Checks that the ledger's rows and the amounts held agree after each kind of movement. The first
 * three tests call the book's functions directly, each in a new world, where member 10003 starts
 * without the assets that are counted. The last one goes through the app's own payment calls and
 * reads the ledger by a control. Rows come newest first, so the expected lists read backwards in
 * time.
 */
import { expect, test } from 'vitest'
import { granted, useStandIn } from '#sandbox/testing'
import { type PayOrder, submitOrder } from '@/tamsel/api/pay/order'
import { memberNamed } from '../core/accounts'
import { World } from '../core/world'
import { amountOf, credit, debit, freeze, type LedgerRow, ledgerOf, release, spendFrozen } from './book'

const backend = useStandIn()

const PLEDGE = { bizType: 'PLEDGE', name: '质押', bizId: 7 }

const briefly = (rows: LedgerRow[]) => rows.map(({ name, amount, after }) => `${name} ${amount} ${after}`)

function newBook() {
  const world = new World()
  return [world, memberNamed(world, 10003)] as const
}

test('decimals stay exact, in the rows and in the member record', () => {
  const [world, member] = newBook()
  credit(world, member, { compute: 0.1, electricity: 100 }, PLEDGE)
  credit(world, member, { compute: '0.2' }, PLEDGE)
  // In binary floating point 0.1 + 0.2 would come out as 0.30000000000000004. Numbers and strings
  // are both accepted as amounts.
  expect(briefly(ledgerOf(world, member, 'compute'))).toEqual(['质押 0.2 0.3', '质押 0.1 0.1'])
  expect(member.user.energyAssets).toEqual({ computeAvailable: '0.3', electricityAvailable: '100' })
})

test('what is frozen is either given back or spent, never both', () => {
  const [world, member] = newBook()
  credit(world, member, { batteries: 10 }, PLEDGE)
  freeze(world, member, { batteries: 6 }, PLEDGE)
  spendFrozen(world, member, { batteries: 4 }, PLEDGE)
  release(world, member, { batteries: 2 }, PLEDGE)
  // 6 - 4 - 2 leaves 0 frozen, so 4 more would make -4. Too little in the frozen bucket is a plain
  // error and not a refusal meant for the member.
  expect(() => release(world, member, { batteries: 4 }, PLEDGE)).toThrow('-4 frozen batteries')
  // Available goes 10, 4, 6 and frozen 6, 2, 0. Spending what is frozen leaves no row in the
  // available ledger, as the amount left that bucket when it was frozen.
  expect(ledgerOf(world, member, 'batteries').map(row => row.after)).toEqual(['6', '4', '10'])
  expect(ledgerOf(world, member, 'batteries', 'frozen').map(row => row.after)).toEqual(['0', '2', '6'])
})

test('a movement that is short of one asset moves none, and half a fen is no amount', () => {
  const [world, member] = newBook()
  credit(world, member, { balance: 500 }, PLEDGE)
  // The balance alone would suffice; the missing fragment stops both.
  expect(() => debit(world, member, { balance: 100, fragments: 1 }, PLEDGE)).toThrow(
    expect.objectContaining({ fields: expect.objectContaining({ msg: '碎片不足' }) }),
  )
  expect(() => debit(world, member, { balance: 0.5 }, PLEDGE)).toThrow('499.5 available balance')
  // Still 500 and one row, the credit: both failed debits left no trace.
  expect([amountOf(world, member, 'balance').toNumber(), ledgerOf(world, member, 'balance').length]).toEqual([500, 1])
})

test('a payment, its refund and a deduction that ran out of time each leave their row', async () => {
  const ledger = (asset: string) => backend.control<{ frozen: string; rows: LedgerRow[] }>('ledger', { asset })
  await backend.signIn()
  const paid = await backend.control<PayOrder>('createPayOrder')
  await granted(submitOrder({ id: paid.id, channelCode: 'wallet' }))
  await backend.control('refundPayOrder')
  const balance = await ledger('balance')
  expect(briefly(balance.rows).slice(0, 2)).toEqual(['订单退款 5000 128640', '订单支付 -5000 123640'])
  expect([balance.rows[0]?.bizId, balance.frozen]).toEqual([paid.no, '0'])

  const { id, expireTime } = await backend.control<PayOrder>('createPayOrder')
  await granted(submitOrder({ id, channelCode: 'alipay_app', useCompute: true, computeDeductPrice: 333 }))
  // The 333 of the order sets 3.33 compute aside until the payment is settled.
  expect(await ledger('compute')).toMatchObject({ frozen: '3.33' })
  await backend.stepTime(24 * 3_600_000)
  const { frozen, rows } = await ledger('compute')
  expect(briefly(rows).slice(0, 2)).toEqual(['未支付订单退回 3.33 3680.125', '订单支付 -3.33 3676.795'])
  // The clock jumps a whole day at once, yet the row bears the moment the order expired and not
  // the time after the jump.
  expect([frozen, rows[0]?.time]).toEqual(['0', expireTime])
})
