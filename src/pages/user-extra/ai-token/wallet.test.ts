import { describe, expect, test, vi } from 'vitest'
import { takeTime } from '#sandbox/hands'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { type AiTokenRecord, TokenFlow } from '@/biz/api/chat/token'
import { messages } from '@/kit/messages/state'
import { useUserStore } from '@/tamsel/stores/user'
import { groupedTokenAmountText, recordTexts, tokenAmountText } from './texts'
import { useExchange } from './use-exchange'
import { useWallet } from './use-wallet'

const EXCHANGE = '/ai/token/exchange'
const RECORDS = '/ai/token/record/page'

const backend = useStandIn()

async function openWallet(memberId?: number) {
  await backend.signIn(memberId)
  await useUserStore().getInfo()
  const { result, ...page } = inPage(() => {
    const wallet = useWallet()
    return { ...wallet, ...useExchange(wallet.rate, wallet.reloadAiTokenPage) }
  })
  await backend.settled()

  function exchange(typed: string) {
    takeTime()
    result.computeAmount.value = typed
    return result.submitAiTokenExchange()
  }
  return { ...result, ...page, exchange }
}

describe('the exchange', () => {
  test.each([{}, { answer: { code: 500 } }])(
    'what was done but answered %j is found in the records',
    async answered => {
      const { exchange, summary } = await openWallet(10002)
      await backend.fail(EXCHANGE, { drop: true, ...answered })
      for (const left of [36.5, 26.5]) {
        await exchange('10')
        expect([backend.toast(), summary.value.computeBalance]).toEqual(['兑换成功', left])
      }
    },
  )

  test('what was not done goes out again under its number, even with another one between', async () => {
    const { exchange, summary } = await openWallet(10002)
    await backend.fail(EXCHANGE, { answer: { error: 'upstream closed' }, times: 3 })
    await exchange('10')
    expect(backend.toast()).toBe('兑换失败，请重试')

    await exchange('1.5')
    await exchange('10.0')
    expect(summary.value).toMatchObject({ tokenBalance: 36_500, computeBalance: 35 })
    const calls = await backend.calls(EXCHANGE)
    expect(calls.at(-1)?.body).toEqual(calls[0]?.body)
  })

  test('whoever learns that it was done after all, and wants no second one, sees the new figures', async () => {
    const { exchange, summary } = await openWallet(10002)
    await backend.fail(EXCHANGE, { drop: true, times: 3 })
    await exchange('10')
    expect([backend.toast(), summary.value.computeBalance]).toEqual(['兑换失败，请重试', 46.5])

    const again = exchange('10')
    const question = await vi.waitUntil(() => messages.questions[0])
    question.dismiss()
    await again
    expect(summary.value.computeBalance).toBe(36.5)
  })

  test('a refusal is told in its own words, and the amount stays', async () => {
    const { exchange, computeAmount } = await openWallet(10002)
    await exchange('50')
    expect([backend.toast(), computeAmount.value]).toEqual(['可用算力不足', '50'])
  })

  test('what it would bring goes by the rate of the day', async () => {
    await backend.fail('/ai/token/summary', { answer: { code: 0, data: { tokensPerCompute: 800 } } })
    expect((await openWallet()).expectedTokens.value).toBe(40_000)
  })

  test.each(['', '0', '-5', '1,5', 'Infinity'])('%j is not sent', async typed => {
    const { exchange, expectedTokens } = await openWallet()
    await exchange(typed)
    expect([await backend.calls(EXCHANGE), expectedTokens.value]).toEqual([[], 0])
  })
})

describe('the records', () => {
  test('a late page of another tab stays out', async () => {
    const { records, chooseTab, reachBottom } = await openWallet()
    await backend.fail(RECORDS, { delayMs: 50 })
    reachBottom()
    await chooseTab(2)
    await backend.settled()
    expect(records.items.map(({ amount }) => amount)).toEqual([6000, 20_000, 100_000])
  })

  test('every page of a tab holds only its records', async () => {
    const { records, chooseTab } = await openWallet()
    await chooseTab(1)
    while (records.end === 'more') await records.loadMore()
    expect(records.items.length).toBeGreaterThan(10)
    expect(new Set(records.items.map(({ inorOut }) => inorOut))).toEqual(new Set([TokenFlow.consumed]))
  })

  test('a failed page is asked again', async () => {
    const { records } = await openWallet()
    await backend.fail(RECORDS, { status: 500 })
    for (let attempt = 0; attempt < 3; attempt++) await records.loadMore()
    expect([records.items.length, records.end]).toEqual([25, 'noMore'])
  })
})

test('a summary keeps the fields that an answer lacks, and all of them when it is refused', async () => {
  const { summary, rate, reloadAiTokenPage } = await openWallet(10002)
  await backend.fail('/ai/token/summary', { answer: { code: 0, data: { tokensPerCompute: 0 } } })
  await reloadAiTokenPage()
  await backend.fail('/ai/token/summary', { answer: { code: 1040004003, msg: '维护中' } })
  await reloadAiTokenPage()
  expect(summary.value).toMatchObject({ tokenBalance: 25_000, tokensPerCompute: 0 })
  expect(rate.value).toBe(1000)
})

test.each([
  [10000.456, '10000.46', '10,000.46'],
  ['2.10', '2.1', '2.1'],
  [999.999, '1000', '1,000'],
  [null, '0', '0'],
  [Number.POSITIVE_INFINITY, '0', '0'],
])('%s reads %j, grouped %j', (value, plain, grouped) =>
  expect([tokenAmountText(value), groupedTokenAmountText(value)]).toEqual([plain, grouped]),
)

test.each<[Partial<AiTokenRecord>, object]>([
  [
    { bizId: 88, bizAmount: 1200 },
    { title: 'Token 消耗', amount: '-5', content: '关联消息 #88', detail: '模型 Token 1,200', time: '-' },
  ],
  [
    { inorOut: TokenFlow.credited, bizId: 88, bizAmount: 1200 },
    { title: 'Token 入账', amount: '+5', content: '', detail: '' },
  ],
  [
    { remark: '备注', bizContent: ` 甲\n\n${'乙'.repeat(40)}` },
    { title: '备注', content: `甲 ${'乙'.repeat(32)}...` },
  ],
])('the record %j reads %j', (fields, texts) =>
  expect(recordTexts({ id: 1, inorOut: TokenFlow.consumed, amount: 5, newBalance: 0, ...fields })).toMatchObject(texts),
)
