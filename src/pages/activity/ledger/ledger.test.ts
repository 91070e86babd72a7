/*
 * Checks the ledger in three layers: the texts of a record, the figures of the report, and the
 * lists of useLedger in a page with a sandbox backend. The first two call pure functions with
 * tables of input and expected text. The list tests queue answers, act as the user would, and
 * compare the rows on screen or the queries that the backend recorded.
 */
import { describe, expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { range } from '@/tamsel/helper/list'
import { useUserStore } from '@/tamsel/stores/user'
import { formatLedgerTime, ledgerRecordTitle, signedLedgerAmount } from './records'
import { formatReportAmount, reportBarOf, reportCardsOf } from './report'
import { useLedger } from './use-ledger'

describe('records', () => {
  // In the first case the name is itself a code, so the remark serves. In the second the fixed
  // name for the code beats the readable bizTypeName. "AI创作" is no code because of its last two
  // characters, while "ORDER:PAY-2" is one and leaves only the fallback.
  test.each([
    [{ bizTypeName: 'COLLECTOR_SUBSIDY_V2', remark: '每日补贴' }, '每日补贴'],
    [{ bizTypeName: '质押', bizTypeCode: 'MERCHANT_ONBOARDING_PLEDGE' }, '商家入驻质押'],
    [{ bizTypeName: 'AI创作' }, 'AI创作'],
    [{ bizType: 'ORDER:PAY-2' }, '消耗算力'],
  ])('%j is called %s', (record, title) => expect(ledgerRecordTitle({ id: 1, ...record }, '消耗算力')).toBe(title))

  // Digits after the sixth are cut, not rounded: 1200.1234567 ends in 456, not 457. Closing zeros
  // go, and 0 has no sign.
  test.each([
    ['-12.50', '-12.5'],
    [3, '+3'],
    ['+1200.1234567', '+1,200.123456'],
    [0, '0'],
  ])('a transfer of %s reads %s', (changeAmount, text) =>
    expect(signedLedgerAmount({ id: 1, changeAmount })).toBe(text),
  )

  test('what a transfer shows is the amount that the backend wants shown', () =>
    expect(signedLedgerAmount({ id: 1, changeAmount: '-210', displayAmount: '-200' })).toBe('-200'))

  // A written time keeps its own clock, so +02:00 changes nothing. A number counts seconds since
  // 1970 and is shown at UTC+8, which puts 0 at 08:00. Text that is no time comes back unchanged.
  test.each([
    ['2024-05-06T07:08', '2024-05-06 07:08:00'],
    ['2024-05-06 07:08:09.5+02:00', '2024-05-06 07:08:09'],
    [Date.parse('2024-05-06T07:08:09+08:00') / 1000, '2024-05-06 07:08:09'],
    [[2024, 5, 6, 7, 8, 9], '2024-05-06 07:08:09'],
    [0, '1970-01-01 08:00:00'],
    ['昨天', '昨天'],
    [null, '--'],
  ])('the time %s reads %s', (value, text) => expect(formatLedgerTime(value)).toEqual(text))
})

describe('the report', () => {
  // 123456.789 is 12.3456789 in units of 10,000 and is cut to 12.34. Null reads as zero, whereas
  // undefined is unknown.
  test.each([
    [123_456.789, '12.34万'],
    [-25_000, '-2.50万'],
    [0.5, '0.50'],
    [null, '0.00'],
    [undefined, '--'],
  ])('%s reads %s', (value, text) => expect(formatReportAmount(value)).toBe(text))

  test('each card has its own figure, rate and direction', () => {
    const figures = { todayIncome: 1, todayExpense: 2, weekIncome: 3, weekExpense: 4 }
    // Only the week's income has a rate and only the week's expense a trend, so a figure that
    // borrowed from its neighbour would show.
    const cards = reportCardsOf({ ...figures, weekIncomeComparisonRate: '12.345', weekExpenseTrend: 'DOWN' })
    expect(cards.map(({ label, amount, rate, trend }) => [label, amount, rate, trend])).toEqual([
      ['今日获得', '1.00', '--', 'up'],
      ['今日支出', '2.00', '--', 'up'],
      ['本周获得', '3.00', '12.34%', 'up'],
      ['本周支出', '4.00', '--', 'down'],
    ])
  })

  test('the eighth bar takes the first colour again', () => {
    // range includes both ends, so this makes eight bars, and position 7 gives 7 % 7 = 0.
    const colours = range(0, 7).map(position => reportBarOf({ amount: 1, percentage: 1 }, position).colour)
    expect([new Set(colours).size, colours[7]]).toEqual([7, colours[0]])
  })
})

describe('the lists', () => {
  const LEDGER = '/energy/asset/ledger'
  const backend = useStandIn()
  const rows = (count: number) => range(1, count).map(id => ({ id }))

  async function openLedger() {
    await backend.signIn()
    const { result: ledger, ...page } = inPage(useLedger)
    // The page's first show has started loading the list; the tests begin once that has been
    // answered.
    await backend.settled()
    return { ledger, ...page }
  }

  // With 20 rows to a page, 19 are the end even under a total of 45, and a bare list is the end
  // even with 20. Only a full page below its total promises more.
  test.each([
    ['a bare list', 'noMore', rows(20)],
    ['a full last page', 'noMore', { list: rows(20), total: 20 }],
    ['a short page', 'noMore', { list: rows(19), total: 45 }],
    ['a full page of many', 'more', { list: rows(20), total: 45 }],
  ])('after %s the list ends in "%s"', async (_, end, data) => {
    // Queued before the page opens, so it answers the very first ledger request.
    await backend.fail(LEDGER, { answer: { code: 0, data } })
    expect((await openLedger()).ledger.list.value.end).toBe(end)
  })

  test('after a failed reload the rows stay, and the first page then replaces them', async () => {
    const { ledger, reachBottom } = await openLedger()
    // The second page brings 8 rows, which makes the 28 expected below.
    await ledger.list.value.loadMore()
    await backend.fail(LEDGER, { status: 500 })
    // The same tab under the same filter: the reload therefore does not clear the rows before it
    // fails.
    await ledger.chooseTab('INCOME')
    expect([ledger.list.value.items.length, backend.toast()]).toEqual([28, '算力明细加载失败'])
    // After the failed reload, reaching the bottom asks for the first page again, so the 28 rows
    // become 20 rather than growing.
    reachBottom()
    await backend.settled()
    expect(ledger.list.value.items).toHaveLength(20)
  })

  test('the next page continues the search whose rows are on screen, also once its field is empty', async () => {
    const { ledger, reachBottom } = await openLedger()
    await ledger.chooseTab('TRANSFER')
    // Queued after the change of tab, so that the search gets it; its total of 45 leaves a second
    // page to ask for.
    await backend.fail(LEDGER, { answer: { code: 0, data: { list: rows(20), total: 45 } } })
    ledger.keyword.value = '10005'
    await ledger.searchLedgerCounterparty()
    // This drops the counterparty for the next reload, but not for the rows already listed.
    ledger.keyword.value = ''
    reachBottom()
    await backend.settled()
    const asked = (await backend.calls(LEDGER)).map(({ query }) => [query.pageNo, query.counterpartyUserId])
    expect(asked.slice(-2)).toEqual([
      ['1', '10005'],
      ['2', '10005'],
    ])
  })

  test('the counterparty outlives a change of tab; nobody found is an empty list until the search is cleared', async () => {
    const { ledger } = await openLedger()
    const counterparties = () => ledger.list.value.items.map(record => record.counterpartyUserId)
    const search = (text: string) => {
      ledger.keyword.value = text
      return ledger.searchLedgerCounterparty()
    }
    // Searched from the income tab: the counterparty is kept outside the tabs and applies when the
    // transfers are shown.
    await search('13800000005')
    await ledger.chooseTab('TRANSFER')
    expect(counterparties()).toEqual([10005, 10005])

    await search('404')
    await ledger.chooseTab('TRANSFER')
    expect([counterparties(), backend.toast()]).toEqual([[], '未查询到该用户'])

    // The second call empties the field while the first is still waiting, which cancels that
    // search. Its answer must not narrow the 12 transfers.
    await Promise.all([search('10002'), search('')])
    expect(counterparties()).toHaveLength(12)
  })

  test('one category narrows what was earned and what was spent', async () => {
    const { ledger } = await openLedger()
    await ledger.chooseCategory('SUBSIDY')
    // No category is chosen again here; both tabs read the same one.
    await ledger.chooseTab('EXPENSE')
    const asked = (await backend.calls(LEDGER)).map(({ query }) => [query.direction, query.category])
    expect(asked.slice(-2)).toEqual([
      ['INCOME', 'SUBSIDY'],
      ['EXPENSE', 'SUBSIDY'],
    ])
  })

  test('a search that fails leaves the transfers', async () => {
    const { ledger } = await openLedger()
    await ledger.chooseTab('TRANSFER')
    const { length } = ledger.list.value.items
    // A failed lookup is not the same as nobody found: the counterparty stays unset, and the next
    // reload lists everything.
    await backend.fail('/member/user/exact-query', { status: 500 })
    ledger.keyword.value = '10005'
    await ledger.searchLedgerCounterparty()
    await ledger.chooseTab('TRANSFER')
    expect(ledger.list.value.items).toHaveLength(length)
  })

  test('the search of one member does not narrow the transfers of the next', async () => {
    const { ledger } = await openLedger()
    await ledger.chooseTab('TRANSFER')
    ledger.keyword.value = '10005'
    await ledger.searchLedgerCounterparty()
    useUserStore().logout()
    await backend.signIn(10005)
    await backend.settled()
    // An unset counterparty is left out of the query altogether, so the property itself must be
    // absent.
    expect((await backend.calls(LEDGER)).at(-1)?.query).not.toHaveProperty('counterpartyUserId')
  })
})
