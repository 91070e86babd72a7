/*
 * Shapes the asset report for drawing: four summary cards in a fixed order, and one bar for each
 * category. Amounts and rates become text here, while a bar's percentage stays a number beside its
 * written share.
 */
import { compactAmount } from '@/biz/energy/figures'
import type { AssetReportCategory, AssetReportFigure, AssetReportSummary } from '@/tamsel/api/energy/asset'
import { formatDecimal, percentText } from '@/tamsel/api/energy/helpers'
import type { Decimal } from '@/tamsel/api/values'

/**
 * The figure is also the stem of two more keys: weekIncome leads to weekIncomeComparisonRate and
 * weekIncomeTrend.
 */
const REPORT_CARDS: { colour: string; label: string; figure: AssetReportFigure }[] = [
  { colour: 'red', label: '今日获得', figure: 'todayIncome' },
  { colour: 'green', label: '今日支出', figure: 'todayExpense' },
  { colour: 'blue', label: '本周获得', figure: 'weekIncome' },
  { colour: 'purple', label: '本周支出', figure: 'weekExpense' },
]

const REPORT_BAR_COLOURS = [
  '#4778ee, #3eb8ee',
  '#31a8c7, #35dae3',
  '#886be8, #a88af4',
  '#ffb93d, #ffdc80',
  '#e978b3, #f6b5dc',
  '#3bab78, #65bf8b',
  '#3676e8, #42a8e8',
].map(ends => `linear-gradient(90deg, ${ends})`)

/** Null is the backend's word for 0; an absent figure is not known. */
export const formatReportAmount = (value: Decimal | null | undefined) =>
  compactAmount(value === null ? 0 : value, 2, 2) ?? '--'

/**
 * Without a summary the cards are still drawn, with "--" as their amounts and the trend up, since
 * only DOWN turns it.
 */
export const reportCardsOf = (summary: AssetReportSummary = {}) =>
  REPORT_CARDS.map(({ colour, label, figure }) => ({
    colour,
    label,
    amount: formatReportAmount(summary[figure]),
    rate: percentText(summary[`${figure}ComparisonRate`]),
    trend: summary[`${figure}Trend`] === 'DOWN' ? 'down' : 'up',
  }))

/**
 * A colour from the backend wins; otherwise the position picks one, and an eighth bar starts over
 * with the first.
 */
export const reportBarOf = (category: AssetReportCategory, position: number) => ({
  name: category.displayName || category.categoryName || category.categoryCode,
  amount: `${formatDecimal(category.amount)} T`,
  percentage: Number(category.percentage),
  share: percentText(category.percentage),
  colour: category.color || REPORT_BAR_COLOURS[position % REPORT_BAR_COLOURS.length],
})
