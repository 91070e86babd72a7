// For unit tests of composables that use page hooks.
import { onTestFinished } from 'vitest'
import { createApp } from 'vue'
import { createPage, fire, PAGE } from '@/kit/pages/page'
import { hidePage, showPage } from '@/kit/pages/stack'

/** Runs `setup` inside a page that opens at once, and closes with the test at the latest. */
export function inPage<Result>(setup: () => Result, url = '/pages/index/page') {
  const page = createPage({ id: url, url }, { title: '', backgroundColor: '' }, {})
  let result: Result | undefined
  const app = createApp({
    setup() {
      result = setup()
    },
    render: () => null,
  })
  Object.assign(page, { isTop: true, isLoaded: true, depth: 1 })
  app.provide(PAGE, page).mount(document.createElement('div'))
  page.isReady = true
  showPage(page)
  fire(page, 'onReady')

  let isOpen = true
  function close() {
    if (!isOpen) return
    isOpen = false
    Object.assign(page, { isTop: false, isShown: false })
    fire(page, 'onUnload')
    app.unmount()
  }
  onTestFinished(close)

  return {
    result: result as Result,
    page,
    close,
    /** Another page opens over it. */
    cover() {
      hidePage(page)
      page.isTop = false
    },
    uncover() {
      page.isTop = true
      showPage(page)
    },
    pullDown() {
      page.isRefreshing = true
      fire(page, 'onPullDownRefresh')
    },
    reachBottom: () => void fire(page, 'onReachBottom'),
  }
}
