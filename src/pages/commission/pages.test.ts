import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Component } from 'vue'
import { drawPage } from '#sandbox/in-page'
import { granted, useStandIn } from '#sandbox/testing'
import { createWithdraw, WALLET_WITHDRAW } from '@/tamsel/api/member/user'
import Ranking from './commission-ranking.vue'
import Goods from './goods.vue'
import Order from './order.vue'
import Promoter from './promoter.vue'
import Team from './team.vue'
import Wallet from './wallet.vue'

const backend = useStandIn()
const CREATE = '/trade/brokerage-withdraw/create'

// A ledger lists today alone, which soon after midnight is next to nothing.
beforeEach(() => vi.setSystemTime(new Date().setHours(12)))
afterEach(() => void vi.useRealTimers())

async function opened(component: Component, url?: string) {
  await backend.signIn()
  const page = drawPage(component, url)
  await backend.settled()
  return { ...page, rows: () => [...page.screen.querySelectorAll('li')].map(row => row.textContent) }
}

test.each([
  ['goods', Goods, 16],
  ['orders', Order, 12],
])('the promoted %s go on past the first page', async (_, component, count) => {
  const { rows, reachBottom } = await opened(component)
  expect(rows()).toHaveLength(8)
  reachBottom()
  await backend.settled()
  expect(rows()).toHaveLength(count)
})

test('a name that is still being typed does not filter the next page of the team', async () => {
  const { rows, type, reachBottom } = await opened(Team)
  await type('会员名称', '白')
  reachBottom()
  await backend.settled()
  expect(rows()).toHaveLength(11)
})

test('a transfer to the balance that is declined or refused is none, and its sheet stays open', async () => {
  const { rows, tap, type, answer } = await opened(Wallet)
  const before = rows()
  await tap('转余额')
  await type('请输入金额', '16.1')
  await tap('确定')
  answer('dismiss')
  await backend.settled()
  expect(await backend.calls(CREATE)).toEqual([])

  await backend.fail(CREATE, { answer: { code: 1, msg: '今日次数已用完' } })
  await tap('确定')
  answer('confirm')
  await backend.settled()
  expect([backend.toast(), rows()]).toEqual(['今日次数已用完', before])
  await tap('确定')
  answer('confirm')
  await backend.settled()
  expect(rows()[0]).toContain('钱包余额16.10')
})

test('what was cashed out of the wallet is no withdrawal of commission', async () => {
  await backend.signIn()
  await granted(
    createWithdraw({ ...WALLET_WITHDRAW, price: 7700, userAccount: 'lin@mail.example', userName: '林知夏' }),
  )
  const { rows } = await opened(Wallet, '/pages/commission/wallet?type=2')
  expect(rows().filter(row => row?.includes('77.00'))).toEqual([])
  expect(rows()).not.toEqual([])
})

test.each([
  ['goods', Goods, '/product/spu/page'],
  ['orders', Order, '/trade/brokerage-record/page'],
  ['members', Team, '/trade/brokerage-user/child-summary-page'],
  ['commissions', Wallet, '/trade/brokerage-record/page'],
])('a refused list of %s offers the retry, and does not say that there is none', async (_, component, path) => {
  await backend.fail(path, { answer: { code: 1, msg: '系统繁忙' } })
  const { screen, tap } = await opened(component)
  expect(screen.textContent).not.toContain('暂无')
  await tap('重新加载')
  await backend.settled()
  expect(screen.querySelector('li, article, .tile')).not.toBeNull()
})

test.each([
  ['by commission', Ranking, ['第1名', '第2名', '第3名', '4']],
  ['by team, below the podium,', Promoter, ['4', '5', '6', '7']],
])('the ranking %s counts its places right', async (_, component, places) => {
  const { screen } = await opened(component)
  const signs = [...screen.querySelectorAll<HTMLImageElement>('.v-card .place')]
  expect(signs.slice(0, 4).map(({ alt, textContent }) => alt || textContent)).toEqual(places)
})
