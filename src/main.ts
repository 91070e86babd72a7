import './kit/old-web-views'
import './styles/tokens.css'
import './styles/base.css'
import './styles/pieces.css'
import { createPinia } from 'pinia'
import { createPersistedState } from 'pinia-plugin-persistedstate'
import { type Component, createApp } from 'vue'
import { makeRoomByCopies } from '@/biz/copies'
import { definePages, fetchLinkedPage, preloadPages, startPages } from '@/kit/pages'
import { withPrivacyConsent } from '@/kit/privacy'
import { jsonStorage } from '@/kit/storage'
import { logBuild } from '@/tamsel/config'
import { restoreStoredLine } from '@/tamsel/platform/runtime-config'
import { HOME_PAGE, LIKELY_PAGES, PAGE_ALIASES } from '@/tamsel/router/paths'
import { manifestPageList } from '@/tamsel/router/routes'
import { connectSession } from '@/tamsel/startup/session'
import App from './App.vue'
import HomePage from './pages/index/index.vue'

type Module = { default: Component }

// Only this file may list the pages: a page that reached the list would close a circle through every other page.
const pageFiles = import.meta.glob<Module>(['./pages/**/*.vue', '!**/components/**', '!./pages/index/index.vue'])
// Nearly every start opens the home page, so it comes with the first script instead of one round trip later.
pageFiles[`.${HOME_PAGE}.vue`] = async () => ({ default: HomePage })

// A message from this module itself would make the browser parse the whole script again, to name the line it came from.
setTimeout(logBuild)
makeRoomByCopies()
restoreStoredLine()
connectSession()

for (const { path, style } of manifestPageList) definePages({ [path]: { style, load: pageFiles[`.${path}.vue`] } })
withPrivacyConsent(fetchLinkedPage)

createApp(App)
  .use(createPinia().use(createPersistedState({ storage: jsonStorage, debug: true })))
  .mount('#app')

withPrivacyConsent(async () => {
  await startPages({ home: HOME_PAGE, aliases: PAGE_ALIASES })
  await preloadPages(LIKELY_PAGES)
})
