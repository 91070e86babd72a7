// The book's rows as the wallet and the points page list them.
import { type Call, defineArea, pageOf } from '../core/area'
import { ledgerOf } from './book'
import { createdInPeriod } from './period'

/**
 * Compared as text, because query values arrive as strings.
 */
const INCOME = '1'

function transactionsOf({ world, member, query }: Call) {
  const transactions = ledgerOf(world, member, 'balance').map(({ id, name, amount, bizId, time }) => ({
    id,
    title: name,
    price: Number(amount),
    bizId,
    transactionNo: `AT${id}`,
    operationType: Number(amount) < 0 ? '扣减' : '入账',
    createTime: time,
  }))
  // The period filter reads createTime, so it has to run after the rows have been mapped.
  return createdInPeriod(transactions, query)
}

/**
 * Adds up sizes without their sign, so expenses of -300 and -200 come to 500.
 */
const sum = (amounts: number[]) => amounts.reduce((total, amount) => total + Math.abs(amount), 0)

export default defineArea({
  operations: {
    'GET /pay/wallet/transaction/page'(call) {
      const { type } = call.query
      // Without a type every row is listed. Type "1" keeps prices from zero upwards and any other
      // type keeps those below zero: -500 with type "2" gives false === false and is listed.
      const isListed = (price: number) => !type || price >= 0 === (type === INCOME)
      return pageOf(
        transactionsOf(call).filter(({ price }) => isListed(price)),
        call.query,
      )
    },

    'GET /pay/wallet/transaction/summary'(call) {
      // Only the period narrows the summary, a type is ignored. Rows of zero count towards neither
      // total.
      const prices = transactionsOf(call).map(({ price }) => price)
      return {
        totalIncome: sum(prices.filter(price => price > 0)),
        totalExpense: sum(prices.filter(price => price < 0)),
      }
    },

    'GET /member/point/record/page'({ world, member, query }) {
      const records = ledgerOf(world, member, 'point')
        .map(row => ({
          id: row.id,
          title: row.name,
          description: row.remark,
          point: Number(row.amount),
          createTime: row.time,
        }))
        .filter(({ point }) => !query.addStatus || String(point > 0) === query.addStatus)
      return pageOf(createdInPeriod(records, query), query)
    },
  },
})
