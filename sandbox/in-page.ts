// For unit tests of composables that use page hooks, and of what a page says.
import { onTestFinished } from 'vitest'
import { type Component, createApp, nextTick } from 'vue'
import { messages } from '@/kit/messages/state'
import { createPage, fire, PAGE } from '@/kit/pages/page'
import { hidePage, showPage } from '@/kit/pages/stack'
import { textOf } from '@/tamsel/helper/text'

class Observer {
  observe() {}
  unobserve() {}
  disconnect() {}
}

// jsdom lays nothing out, so it has neither media queries nor anything to observe.
Object.assign(globalThis, {
  matchMedia: () => ({ matches: true }),
  ResizeObserver: Observer,
  IntersectionObserver: Observer,
})

/** What a user does on a screen, by the words that they see. */
function handsOn(screen: Element) {
  function found<Control extends Element>(selector: string, name: string, namesOf: (control: Control) => unknown[]) {
    const controls = [...screen.querySelectorAll<Control>(selector)]
    const match =
      controls.find(control => namesOf(control).includes(name)) ??
      controls.find(control => textOf(control.textContent).startsWith(name))
    if (!match) throw new Error(`Nothing on the page is called "${name}": ${screen.textContent}`)
    return match
  }

  /** Taps the control with this text or label, or the first that begins so. */
  function tap(name: string) {
    found<HTMLElement>('button, [role=tab]', name, ({ ariaLabel, textContent }) => [
      ariaLabel,
      textOf(textContent),
    ]).click()
    return nextTick()
  }

  /** Types into the field with this label or placeholder. */
  function type(name: string, text: string) {
    const field = found<HTMLInputElement>('input, textarea', name, ({ ariaLabel, placeholder, labels }) => [
      ariaLabel,
      placeholder,
      textOf(labels?.[0]?.textContent),
    ])
    field.value = text
    field.dispatchEvent(new Event('input'))
    return nextTick()
  }

  /** Answers the dialog that the page has opened. */
  function answer(choice: 'confirm' | 'dismiss') {
    const [question] = messages.questions
    if (question?.kind !== 'modal') throw new Error('The page asks nothing')
    if (choice === 'confirm') question.confirm('')
    else question.dismiss()
  }

  return { tap, type, answer }
}

/** Draws a page's component, or a piece of one, as a page that opens at once and closes with the test at the latest. */
export function drawPage(component: Component, url = '/pages/index/page') {
  const page = createPage({ id: url, url }, { title: '', backgroundColor: '' }, {})
  const screen = document.createElement('div')
  const app = createApp(component)
  Object.assign(page, { isTop: true, isLoaded: true, depth: 1 })
  app.provide(PAGE, page).mount(screen)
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
    screen,
    ...handsOn(screen),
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

/** Runs `setup` inside such a page. */
export function inPage<Result>(setup: () => Result, url?: string) {
  let result: Result | undefined
  const page = drawPage(
    {
      setup() {
        result = setup()
      },
      render: () => null,
    },
    url,
  )
  return { ...page, result: result as Result }
}
