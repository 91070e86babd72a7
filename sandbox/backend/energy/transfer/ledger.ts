// The book's rows as the activity's ledgers list them, and the report that is worked out from them.
import type Big from 'big.js'
import type { AssetReportCategory, AssetReportFigure, ComputeLedgerRecord } from '@/tamsel/api/energy/asset'
import { type LedgerRow, ledgerOf } from '../../assets/book'
import { daysAgo } from '../../assets/period'
import { members } from '../../core/accounts'
import { type Call, defineArea, findById, pageOf } from '../../core/area'
import { clockText } from '../../core/clock'
import type { World } from '../../core/world'
import { earnedCompute } from '../../member/user'
import { sumOf } from './collectors'

const isExpense = (row: LedgerRow) => row.amount.startsWith('-')
const isIncome = (row: LedgerRow) => !isExpense(row)

/**
 * A direction that is not a key here finds no test, and isAskedFor then lets the row through.
 */
const DIRECTIONS: Record<string, (row: LedgerRow) => boolean> = {
  INCOME: isIncome,
  EXPENSE: isExpense,
  // This goes by the counterparty and not by the category, so a subsidy row that names the other
  // member is listed too.
  TRANSFER: row => row.counterpartyUserId !== undefined,
}

function isAskedFor(row: LedgerRow, { direction = '', category, counterpartyUserId }: Call['query']) {
  return (
    (DIRECTIONS[direction]?.(row) ?? true) &&
    (!category || row.category === category) &&
    (!counterpartyUserId || String(row.counterpartyUserId) === counterpartyUserId)
  )
}

const recordOf = (world: World, row: LedgerRow): ComputeLedgerRecord => ({
  id: row.id,
  recordType: row.bizType,
  bizType: row.bizType,
  bizTypeName: row.name,
  displayName: row.name,
  remark: row.remark,
  changeAmount: row.amount,
  counterpartyUserId: row.counterpartyUserId,
  counterpartyAvatar: findById(members(world), row.counterpartyUserId)?.user.avatar,
  occurredTime: row.time,
})

/**
 * Rounded to two decimals: 1 of 3 gives 33.33. The whole must not be zero, since big.js throws on
 * such a division.
 */
const percentOf = (part: Big, whole: Big) => part.times(100).div(whole).round(2).toFixed()

/** There is no rate against a period in which nothing moved. */
function figureOf(name: AssetReportFigure, rows: LedgerRow[], rowsBefore: LedgerRow[]) {
  // Both sums are free of signs, so UP for an expense means that more was spent. With 150 now and
  // 120 before, the rate is 25. The comparison yields -1, 0 or 1, and adding 1 turns it into an
  // index for the trend.
  const [sum, before] = [sumOf(rows), sumOf(rowsBefore)]
  return {
    [name]: sum.toFixed(),
    [`${name}ComparisonRate`]: before.eq(0) ? null : percentOf(sum.minus(before), before),
    [`${name}Trend`]: ['DOWN', 'FLAT', 'UP'][sum.cmp(before) + 1],
  }
}

function categoriesOf(rows: LedgerRow[]): AssetReportCategory[] {
  // Rows are grouped by their displayed name. Each share is taken of the sum of the rows passed
  // in, so the caller must pass income and expense separately.
  return [...new Set(rows.map(row => row.name))]
    .map(name => ({ name, sum: sumOf(rows.filter(row => row.name === name)) }))
    .sort((one, other) => other.sum.cmp(one.sum))
    .map(({ name, sum }) => ({ displayName: name, amount: sum.toFixed(), percentage: percentOf(sum, sumOf(rows)) }))
}

export default defineArea({
  operations: {
    'GET /energy/asset/ledger'({ world, member, query }) {
      // Any other asset type, or none, reads the compute ledger.
      const rows = ledgerOf(world, member, query.assetType === 'QUANTUM_FRAGMENT' ? 'fragments' : 'compute')
      // Filtering comes before paging so that the total counts the matching rows. Only the rows of
      // the chosen page are then turned into records.
      const { list, total } = pageOf(
        rows.filter(row => isAskedFor(row, query)),
        query,
      )
      return { list: list.map(row => recordOf(world, row)), total }
    },

    'GET /energy/asset/report/summary'({ world, member }) {
      const rows = ledgerOf(world, member, 'compute')
      // Both bounds are days ago and both are included, so between(0, 0) is today alone.
      const between = (newest: number, oldest: number) =>
        rows.filter(({ time }) => daysAgo(time, world.now()) >= newest && daysAgo(time, world.now()) <= oldest)
      // Days since Monday: Monday gives 0, Wednesday 2 and Sunday 6. A bare date is parsed as
      // midnight UTC, so getUTCDay reads the weekday of that written date whatever zone the
      // machine runs in.
      const monday = (new Date(clockText(world.now()).slice(0, 10)).getUTCDay() + 6) % 7
      const [today, yesterday] = [between(0, 0), between(1, 1)]
      // On a Wednesday this week spans days 0 to 2 and last week days 3 to 9. A week still under
      // way is thus compared with a full one.
      const [week, lastWeek] = [between(0, monday), between(monday + 1, monday + 7)]
      return {
        cumulativeEarnedCompute: earnedCompute(world, member).toFixed(),
        ...figureOf('todayIncome', today.filter(isIncome), yesterday.filter(isIncome)),
        ...figureOf('todayExpense', today.filter(isExpense), yesterday.filter(isExpense)),
        ...figureOf('weekIncome', week.filter(isIncome), lastWeek.filter(isIncome)),
        ...figureOf('weekExpense', week.filter(isExpense), lastWeek.filter(isExpense)),
        incomeCategories: categoriesOf(week.filter(isIncome)),
        expenseCategories: categoriesOf(week.filter(isExpense)),
      }
    },
  },
})
