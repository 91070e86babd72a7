/*
 * Answers a member's requests about commission, team and withdrawals, and ranks distributors. The
 * member's figures come from the account and withdrawals kept per world in brokerage-account,
 * while the ranking comes straight from the seed data, so it doesn't follow changes made to an
 * account. summaryOf works out the totals anew on each call, and the account, summary and control
 * answers share it. The operations only read; the commission control is what writes to an account.
 */
import type { BrokerageSummary } from '@/tamsel/api/trade/brokerage'
import type { Id } from '@/tamsel/request'
import seeds from '../../data/brokerage.json' with { type: 'json' }
import { createdInPeriod, daysAgo, periodOf } from '../assets/period'
import { type Member, memberNamed } from '../core/accounts'
import { type Call, defineArea, pageOf, refuse } from '../core/area'
import type { World } from '../core/world'
import { findSpu } from '../product/catalogue'
import { accountOf, BIZ_TYPE, RECORD_STATUS, SOURCE, WITHDRAW_STATUS, withdrawalsOf } from './brokerage-account'

/**
 * Indexed by a record's status, so the order must follow the values of RECORD_STATUS: 0, 1, 2.
 */
const STATUS_NAMES = ['待结算', '已结算', '已取消']
const COMMISSION_PERCENT = 8
/**
 * Tells a weekly range from a monthly one by its length. Seven full days come to 604,800,000 ms,
 * below this limit of 691,200,000, so they count as a week; eight full days already count as a
 * month.
 */
const LONGEST_WEEK_MS = 8 * 86_400_000

/**
 * Translates the sort names in the query into fields of a team member. A name that isn't here, or
 * none, makes the team list sort by brokerageTime.
 */
const TEAM_FIGURES = new Map<string | undefined, 'brokerageUserCount' | 'brokeragePrice' | 'brokerageOrderCount'>([
  ['userCount', 'brokerageUserCount'],
  ['price', 'brokeragePrice'],
  ['orderCount', 'brokerageOrderCount'],
])

const sum = (rows: { price: number }[]) => rows.reduce((total, { price }) => total + price, 0)

/**
 * A member without an account gets zeros throughout, because the defaults stand in for the missing
 * fields.
 */
function summaryOf(world: World, member: Member): BrokerageSummary {
  const { brokeragePrice = 0, records = [], team = [] } = accountOf(world, member) ?? {}
  // Pending commission counts as earned along with settled, so yesterday's figure includes both.
  // Withdrawals and their returns are records too, but have another bizType and stay out.
  const earned = records.filter(
    ({ bizType, status }) => bizType === BIZ_TYPE.ORDER && status !== RECORD_STATUS.CANCELLED,
  )
  // Wallet cash-outs share this list and are left out by source; a withdrawal that is approved but
  // not yet paid isn't counted either.
  const paidOut = withdrawalsOf(world, member).filter(
    ({ source, status }) => source === SOURCE.COMMISSION && status === WITHDRAW_STATUS.PAID,
  )
  return {
    brokeragePrice,
    frozenPrice: sum(earned.filter(({ status }) => status === RECORD_STATUS.PENDING)),
    yesterdayPrice: sum(earned.filter(({ createTime }) => daysAgo(createTime, world.now()) === 1)),
    withdrawPrice: sum(paidOut),
    firstBrokerageUserCount: team.filter(({ level }) => level === 1).length,
    secondBrokerageUserCount: team.filter(({ level }) => level === 2).length,
  }
}

/**
 * The rank request adds 1 to a member's index in this list, so the first is rank 1 and a member
 * who isn't listed gets 0.
 */
function rankingBy(figure: 'brokeragePrice' | 'brokerageUserCount', query: Call['query']) {
  const { start, end } = periodOf(query, 'times')
  const period = end - start < LONGEST_WEEK_MS ? 'week' : 'month'
  // Sorts a copy, because sort works in place and the seeds are shared by the whole module.
  return [...seeds.ranking]
    .sort((one, other) => other[period][figure] - one[period][figure])
    .map(entry => ({
      id: entry.memberId,
      nickname: entry.nickname,
      avatar: entry.avatar,
      [figure]: entry[period][figure],
    }))
}

export default defineArea({
  operations: {
    'GET /trade/brokerage-user/get'({ world, member }) {
      // Looked up besides the summary, whose zeros can't tell a member without an account from one
      // with no commission.
      const account = accountOf(world, member)
      const { brokeragePrice, frozenPrice } = summaryOf(world, member)
      return account ? { brokerageEnabled: account.brokerageEnabled, brokeragePrice, frozenPrice } : null
    },

    'GET /trade/brokerage-user/get-summary': ({ world, member }) => summaryOf(world, member),

    'GET /trade/brokerage-record/page'({ world, member, query }) {
      // A filter that is absent or empty lets every record through. The text "0" is truthy, so
      // asking for status 0 does narrow the list to pending records.
      const records = createdInPeriod(accountOf(world, member)?.records ?? [], query)
        .filter(record =>
          (['bizType', 'status'] as const).every(field => !query[field] || Number(query[field]) === record[field]),
        )
        .map(record => ({ ...record, statusName: STATUS_NAMES[record.status] }))
      return pageOf(records, query)
    },

    'GET /trade/brokerage-record/get-product-brokerage-price'({ world, query }) {
      const { skus } = findSpu(world, query.spuId) ?? refuse(1008005000, '商品不存在')
      // Rounds down for each SKU: a price of 1999 gives 159.92, so 159. The page then shows the
      // lowest and highest of these.
      const commissions = skus.map(({ price }) => Math.floor((price * COMMISSION_PERCENT) / 100))
      return { brokerageMinPrice: Math.min(...commissions), brokerageMaxPrice: Math.max(...commissions) }
    },

    'GET /trade/brokerage-user/child-summary-page'({ world, member, query }) {
      const figure = TEAM_FIGURES.get(query['sortingField.field']) ?? 'brokerageTime'
      const direction = query['sortingField.order'] === 'asc' ? 1 : -1
      // Without a level in the query the comparison is with NaN, which matches nobody. The filter
      // makes a new array, so sorting leaves the stored team in its order.
      const team = (accountOf(world, member)?.team ?? [])
        .filter(({ level, nickname }) => level === Number(query.level) && nickname.includes(query.nickname ?? ''))
        .sort((one, other) => (one[figure] - other[figure]) * direction)
      return pageOf(team, query)
    },

    'GET /trade/brokerage-user/rank-page-by-user-count': ({ query }) =>
      pageOf(rankingBy('brokerageUserCount', query), query),

    'GET /trade/brokerage-user/rank-page-by-price': ({ query }) => pageOf(rankingBy('brokeragePrice', query), query),

    'GET /trade/brokerage-user/get-rank-by-price': ({ member, query }) =>
      rankingBy('brokeragePrice', query).findIndex(({ id }) => id === member.id) + 1,
  },

  controls: {
    /** Sets a distributor's withdrawable commission (`price`, in fen) or rights (`enabled`), and tells the figures. */
    commission(world, { memberId, price, enabled }: { memberId?: Id; price?: number; enabled?: boolean }) {
      const member = memberNamed(world, memberId)
      const account = accountOf(world, member)
      if (!account) throw new Error(`Member ${member.id} has no distribution record`)
      // Only a missing value keeps the old one: a price of 0 empties the commission, and enabled
      // false takes the rights away. This sets the balance without adding a record, unlike
      // moveCommission.
      account.brokeragePrice = price ?? account.brokeragePrice
      account.brokerageEnabled = enabled ?? account.brokerageEnabled
      return summaryOf(world, member)
    },
  },
})
