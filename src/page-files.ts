import type { Component } from 'vue'

/**
 * The code of every page but home. Only main.ts may import it: a page that reached this list would close a circle through
 * every other page.
 */
export const pageFiles = import.meta.glob<{ default: Component }>([
  './pages/**/*.vue',
  '!./pages/**/components/**',
  '!./pages/index/index.vue',
])
