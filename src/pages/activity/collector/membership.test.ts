import { expect, test, vi } from 'vitest'
import { drawn, inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import * as messages from '@/kit/messages'
import { sleep } from '@/tamsel/helper/async'
import { useUserStore } from '@/tamsel/stores/user'
import QuotaCard from '../components/collector/quota-card.vue'
import { useCollectorLevels } from './use-collector-levels'
import { useMyCollector } from './use-my-collector'

const MY = '/energy/collector/my'
const ALMOST_FREE = { answer: { code: 0, data: { status: 'ACTIVE', redeemable: false, remainingRedeemSeconds: 0.2 } } }
const backend = useStandIn()

async function openLevel() {
  await backend.signIn()
  await useUserStore().getInfo()
  const levels = inPage(() => useCollectorLevels(() => '101')).result
  await backend.settled()
  const level = levels.shownLevel.value
  if (!level) throw new Error('There is no such level')
  levels.openDialog(level)
  return { levels, level }
}

test('the end of the countdown asks the backend, whose word decides', async () => {
  await backend.signIn(20079)
  await backend.fail(MY, ALMOST_FREE)
  const { view } = inPage(useMyCollector).result
  await backend.settled()
  expect(view.value?.time).toBe('0天 0时 0分 1秒')
  await vi.waitFor(() => expect(view.value?.time).toBe('已可申请退出'), 5000)
})

test('an answer that comes after hiding starts no countdown', async () => {
  await backend.signIn(20079)
  await backend.fail(MY, ALMOST_FREE)
  inPage(useMyCollector).cover()
  await sleep(1300)
  expect(await backend.calls(MY)).toHaveLength(1)
})

test('a join whose membership page does not open says where to find it', async () => {
  const { levels } = await openLevel()
  await levels.confirm()
  expect(levels.offer.data?.membership).toBeNull()

  levels.isAgreed.value = true
  await levels.confirm()
  expect(backend.toast()).toBe('操作已成功，请通过“我的收藏家”查看')
  expect(levels.offer.data?.membership).toMatchObject({ status: 'ACTIVE', pledgedAmount: '1000' })
  expect([levels.isDialogOpen.value, levels.shownLevel.value]).toEqual([false, undefined])
})

test('a join and an exit that the backend refuses are not called done', async () => {
  vi.spyOn(messages, 'showModal').mockResolvedValue({ confirm: true, cancel: false, content: '' })
  const refusal = { answer: { code: 1_020_003_009, msg: '请稍后再试' } }
  const { levels } = await openLevel()
  levels.isAgreed.value = true
  await backend.fail('/energy/collector/open', refusal)
  await levels.confirm()
  expect([backend.toast(), levels.isDialogOpen.value]).toEqual(['请稍后再试', true])

  await levels.confirm()
  const mine = inPage(useMyCollector).result
  await backend.settled()
  await backend.fail('/energy/collector/cancel', refusal)
  await mine.requestCollectorExit()
  expect([backend.toast(), mine.membership.data?.status]).toEqual(['请稍后再试', 'ACTIVE'])
})

test('a join and an exit whose answers were lost do not swallow the next ones', async () => {
  vi.spyOn(messages, 'showModal').mockResolvedValue({ confirm: true, cancel: false, content: '' })
  await backend.signIn()
  await useUserStore().getInfo()
  const levels = inPage(() => useCollectorLevels(() => '101')).result
  const mine = inPage(useMyCollector).result

  async function statusNow() {
    await Promise.all([levels.offer.reload(), mine.loadMyCollector()])
    return mine.membership.data?.status
  }

  for (const round of ['first', 'second']) {
    await statusNow()
    if (levels.shownLevel.value) levels.openDialog(levels.shownLevel.value)
    levels.isAgreed.value = true
    await backend.fail('/energy/collector/open', { drop: true })
    await levels.confirm()
    expect(await statusNow(), round).toBe('ACTIVE')

    await backend.fail('/energy/collector/cancel', { drop: true })
    await mine.requestCollectorExit()
    expect(await statusNow(), round).toBe('UNSTAKING')
    await backend.stepTime(86_400_000)
  }
})

test('a join whose every answer is lost is seen in the membership, and offered no more', async () => {
  const { levels, level } = await openLevel()
  levels.isAgreed.value = true
  await backend.fail('/energy/collector/open', { drop: true, times: 3 })
  await levels.confirm()
  expect([levels.isDialogOpen.value, levels.relationTo(level)]).toEqual([false, 'current'])
})

test('of the daily quota, what is used and what is left stand under their own names', () => {
  const membership = { dailyUsedQuota: '250', dailyTransferQuota: '1200', dailyRemainingQuota: '950' }
  expect(drawn(QuotaCard, { membership }).text()).toMatch(/250.*1,200.*今日剩余 950 算力/s)
})
