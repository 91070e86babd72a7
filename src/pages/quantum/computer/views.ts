import type { QuantumHistoryCategory } from './history'

export const QUANTUM_VIEW_TABS = [
  { key: 'overview', name: '属性总览' },
  { key: 'growth', name: '等级成长' },
  { key: 'history', name: '记录明细' },
  { key: 'rules', name: '规则说明' },
] as const

export type QuantumView = 'home' | (typeof QUANTUM_VIEW_TABS)[number]['key']

/** Where a key leads: that of a tab, or "fragments" for the history of those. Any other leads home. */
export function quantumPlaceOf(key: string | undefined): { view: QuantumView; category: QuantumHistoryCategory } {
  if (key === 'fragments') return { view: 'history', category: 'FRAGMENT' }
  return { view: QUANTUM_VIEW_TABS.find(tab => tab.key === key)?.key ?? 'home', category: 'TASK' }
}
