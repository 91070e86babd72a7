import './kit/old-web-views'
// Early, near the list of files that the build opens this script with: names that are repeated nearby are packed away.
import { manifestPageList } from '@/tamsel/router/routes'
import { pageFiles } from './page-files'
import './styles/tokens.css'
import './styles/base.css'
import './styles/pieces.css'
import { createPinia } from 'pinia'
import { createPersistedState } from 'pinia-plugin-persistedstate'
import { createApp } from 'vue'
import { makeRoomByCopies } from '@/biz/copies'
import { forgetFailedPreloads } from '@/kit/missing-files'
import { definePages, fetchLinkedPage, preloadPages, startPages } from '@/kit/pages'
import { withPrivacyConsent } from '@/kit/privacy'
import { jsonStorage } from '@/kit/storage'
import { logBuild } from '@/tamsel/config'
import { restoreStoredLine } from '@/tamsel/platform/runtime-config'
import { HOME_PAGE, LIKELY_PAGES, PAGE_ALIASES } from '@/tamsel/router/paths'
import { connectSession } from '@/tamsel/startup/session'
import App from './App.vue'
import HomePage from './pages/index/index.vue'

// Nearly every start opens the home page, so it comes with the first script instead of one round trip later.
pageFiles[`.${HOME_PAGE}.vue`] = async () => ({ default: HomePage })

// A message from this module itself would make the browser parse the whole script again, to name the line it came from.
setTimeout(logBuild)
forgetFailedPreloads()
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
