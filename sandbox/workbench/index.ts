// Pages that show a component or a service by itself, at "/workbench/<name>". Development and browser tests only.
import type { Component } from 'vue'
import { definePages, navigateBack, navigateTo, redirectTo, reLaunch, switchTab } from '@/kit/pages'
import { go } from '@/tamsel/router'

const files = import.meta.glob<{ default: Component }>('./pages/*.vue')

for (const [file, load] of Object.entries(files)) {
  const name = file.slice('./pages/'.length, -'.vue'.length)
  const isDark = name === 'night'
  const backgroundColor = isDark ? '#11164B' : '#F4F7FC'
  const page = { load, style: { title: name, isDark, backgroundColor, enablePullDownRefresh: true } }
  // The second address is for what works only on the app's own pages, as ads do.
  definePages({ [`/workbench/${name}`]: page, [`/pages/workbench/${name}`]: page })
}

const workbench = { go, navigateTo, redirectTo, reLaunch, switchTab, navigateBack }

declare global {
  interface Window {
    workbench: typeof workbench
  }
}

window.workbench = workbench
