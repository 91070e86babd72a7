import type { InjectionKey } from 'vue'

export type TabKey = string | number

/** What a tab bar shares with its items. */
export interface TabbarContext {
  value(): TabKey | undefined
  /** Counts the calling item in; the answer tells its position from then on. */
  join(): () => number
  choose(key: TabKey): void
  /** Whether the line is free for what only another tab shows. */
  isQuiet(): boolean
}

export const TABBAR: InjectionKey<TabbarContext> = Symbol('tabbar')
