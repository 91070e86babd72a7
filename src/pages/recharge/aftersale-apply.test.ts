import { expect, test } from 'vitest'
import { drawPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import AftersaleApply from './aftersale-apply.vue'

const backend = useStandIn()

test('a refused ticket is not called filed, and can be sent again', async () => {
  await backend.signIn()
  const { tap, type } = drawPage(AftersaleApply, '/pages/recharge/aftersale-apply?order=610094')
  await backend.settled()
  await type('请输入具体的售后原因...', '话费没有到账')
  await backend.fail('/recharge/user-order-after-sale/add', { answer: { code: 9, msg: '工单系统维护中' } })
  for (const words of ['工单系统维护中', '提交成功']) {
    await tap('提交售后')
    await backend.settled()
    expect(backend.toast()).toBe(words)
  }
})
