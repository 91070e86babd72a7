// For unit tests of composables that use page hooks, and of what only a template decides.
import { onTestFinished } from 'vitest'
import { type Component, createApp, h, nextTick, type VNode } from 'vue'
import { handOver } from '@/kit/pages/handovers'
import { createPage, fire, PAGE } from '@/kit/pages/page'
import { hidePage, showPage } from '@/kit/pages/stack'

/** What pages ask a browser for and jsdom lacks. It lays nothing out, so no size ever changes. */
const SCREEN = {
  ResizeObserver: class {
    observe() {}
    disconnect() {}
  },
  IntersectionObserver: class {
    observe() {}
    unobserve() {}
  },
  matchMedia: () => ({ matches: true }),
  PerformanceObserver: class {
    observe() {}
    disconnect() {}
  },
}

const pageFiles = import.meta.glob<{ default: Component }>(['/src/pages/**/*.vue', '!/src/pages/**/components/**'])

/** Runs `setup` inside a page that opens at once, and closes with the test at the latest. */
export function inPage<Result>(
  setup: () => Result,
  url = '/pages/index/page',
  draw: () => VNode | null = () => null,
  handover?: unknown,
) {
  const page = createPage({ id: url, url }, { title: '', backgroundColor: '' }, {})
  handOver([page], handover)
  let result: Result | undefined
  const app = createApp({
    setup() {
      result = setup()
    },
    render: draw,
  })
  const root = document.createElement('div')
  Object.assign(page, { isTop: true, isLoaded: true, depth: 1 })
  app.provide(PAGE, page).mount(root)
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
    root,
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

/** Draws a piece of a page, without a browser. */
export function drawn(component: Component, props: object = {}, url?: string) {
  Object.assign(globalThis, SCREEN)
  const page = inPage(
    () => {},
    url,
    () => h(component, props),
  )
  const { root } = page
  // A form is sent only from inside a document.
  document.body.append(root)
  onTestFinished(() => root.remove())
  const textOf = ({ ariaLabel, textContent }: HTMLElement) => ariaLabel ?? textContent ?? ''

  return {
    ...page,
    text: () => root.textContent ?? '',
    /** Taps the control that says this and least besides. */
    async tap(words: string) {
      const controls = [...root.querySelectorAll<HTMLElement>('button, input, [role]')].filter(it =>
        textOf(it).includes(words),
      )
      const [control] = controls.sort((one, other) => textOf(one).length - textOf(other).length)
      if (!control) throw new Error(`No control says ${words} in ${root.textContent}`)
      control.click()
      await nextTick()
    },
  }
}

/**
 * Answers how to open these pages without a browser, which waits until the backend has answered them. They are loaded
 * while the tests are collected: on a busy machine that takes longer than a test may.
 */
export async function loadPages(backend: { settled: () => Promise<void> }, ...paths: string[]) {
  const files = await Promise.all(paths.map(path => pageFiles[`/src${path}.vue`]?.()))
  return async (url: string) => {
    const file = files[paths.indexOf(url.split('?')[0] ?? '')]
    if (!file) throw new Error(`The page of ${url} has not been loaded`)
    const page = drawn(file.default, {}, url)
    await backend.settled()
    return page
  }
}
