import type { QuantumSnapshot } from '@/tamsel/api/energy/quantum'
import type { Decimal } from '@/tamsel/api/values'
import { amountOf } from '@/tamsel/helper/number'

/** "007.50", 2 → "7.50". Nothing for what is not above 0, or finer than the scale. */
export function normalizeBatteryAmount(text: string, scale: number | null | undefined) {
  const [, amount = '', fraction = ''] = /^0*(\d+(?:\.(\d+))?)$/.exec(text.trim()) ?? []
  return /[1-9]/.test(amount) && fraction.length <= (scale ?? 0) ? amount : undefined
}

export const compareDecimalText = (a: Decimal, b: Decimal) => amountOf(a).cmp(amountOf(b))

type Batteries = Pick<QuantumSnapshot, 'batteryBalance'> & Partial<Pick<QuantumSnapshot, 'batteryScale'>>

/** The amount to burn, or why the typed text is none. */
export function readBurnAmount(typed: string, { batteryScale, batteryBalance }: Batteries) {
  const amount = normalizeBatteryAmount(typed, batteryScale)
  if (!amount) return { error: `请输入大于 0 的电池数量，最多 ${batteryScale ?? 0} 位小数` }
  return compareDecimalText(amount, batteryBalance) > 0 ? { error: '电池余额不足' } : { amount }
}

/** The boost time that the typed text would yield. Exact, or 1.1 batteries would promise a second too many. */
export const burnYieldMs = (typed: string, msPerBattery: number) =>
  amountOf(typed).times(amountOf(msPerBattery)).toNumber()
