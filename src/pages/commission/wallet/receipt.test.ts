import { expect, test } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { granted, useStandIn } from '#sandbox/testing'
import { getBrokerageWithdraw } from '@/tamsel/api/trade/brokerage'
import { awaitsReceipt, confirmReceipt } from './receipt'

const backend = useStandIn()
const phone = useSimulatedPhone()
const [GET, SYNC] = ['/trade/brokerage-withdraw/get', '/pay/transfer/sync']

async function approvedRow(wechatAnswer: object = { ok: true }) {
  await backend.signIn()
  phone.script('requestMerchantTransfer', { answer: wechatAnswer })
  return granted(getBrokerageWithdraw(41002))
}

test.each([
  ['App', { ok: true }, '确认收款成功', '提现成功'],
  ['App', { ok: false, reason: 'cancel' }, '已取消收款', '审核通过'],
  ['App', { ok: false, reason: '转账已过期' }, '转账已过期', '审核通过'],
  ['WechatOfficialAccount', { err_msg: 'requestMerchantTransfer:ok' }, '确认收款成功', '提现成功'],
  ['WechatOfficialAccount', { err_msg: 'requestMerchantTransfer:fail' }, '确认收款失败', '审核通过'],
  ['WechatMiniProgram', { errMsg: 'requestMerchantTransfer:ok' }, '确认收款成功', '提现成功'],
  ['WechatMiniProgram', { errMsg: 'requestMerchantTransfer:fail cancel' }, '已取消收款', '审核通过'],
  ['H5', {}, '仅微信平台支持该功能', '审核通过'],
  ['alipayMiniProgram', {}, '仅微信平台支持该功能', '审核通过'],
])('on %s the answer %j reads "%s"', async (platform, answer, words, statusName) => {
  phone.set('platform', platform)
  const row = await approvedRow(answer)
  await confirmReceipt(row)
  expect([backend.toast(), row.statusName]).toEqual([words, statusName])
  expect(await backend.calls(SYNC)).toHaveLength(awaitsReceipt(row) ? 0 : 1)
})

test('a transfer that the backend has not heard of keeps its button, and is not accepted twice', async () => {
  const row = await approvedRow()
  await backend.fail(SYNC, { status: 500 })
  await confirmReceipt(row)
  expect(backend.toast()).toContain('数据存在延迟')
  expect(awaitsReceipt(row)).toBe(true)

  await backend.control('decideWithdraw', { id: row.id, status: 11 })
  await confirmReceipt(row)
  expect([backend.toast(), awaitsReceipt(row)]).toEqual(['该提现单已确认收款', false])
  expect(phone.calls('requestMerchantTransfer')).toHaveLength(1)
})

test('WeChat is not asked without the transfer’s details', async () => {
  const row = await approvedRow()
  await backend.fail(GET, { answer: { code: 0, msg: '', data: { ...row, transferChannelPackageInfo: '' } } })
  await confirmReceipt(row)
  expect(backend.toast()).toBe('提现信息异常，请稍后再试')
  expect(phone.calls('requestMerchantTransfer')).toEqual([])
})
