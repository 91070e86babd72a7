import { defineStore } from 'pinia'
import { useAppStore } from './app'

const DEFAULT_THEME = 'blue'

/** The page frame writes these into its class names. */
export const useSysStore = defineStore('sys', {
  state: () => ({ mode: 'light', theme: DEFAULT_THEME, fontSize: 1 }),
  actions: {
    setTheme() {
      this.theme = useAppStore().template.basic.theme || DEFAULT_THEME
    },
  },
})
