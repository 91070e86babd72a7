// The live pages. One function, `settle`, makes them fit a wanted stack, so that opening, going back, going forward
// and reloading are all the same step.
import { computed, nextTick, shallowReactive, shallowRef } from 'vue'
import { isAppInForeground } from '../app'
import { KitError } from '../error'
import { defineEvent } from '../events'
import { activeRoot } from '../layer'
import { messages } from '../messages/state'
import { componentOf, fetchComponent } from './loading'
import { createPage, fire, type Page, type PageDefinition, type StackEntry } from './page'
import { splitAddress } from './query'

/** Pages deeper in the stack than this are dropped, and rebuilt when they are uncovered. */
const LIVE_PAGES = 10
/** A shorter wait is not felt, and a frame for it would only flicker. With no page on the screen, any wait is felt. */
const FELT_WAIT_MS = 150

export const definitions = new Map<string, PageDefinition>()
export const livePages = shallowReactive<Page[]>([])
export const entries = shallowRef<StackEntry[]>([])
export const topPage = computed(() => livePages.find(page => page.isTop))
/** Whether the last change was a page sliding in or out, rather than a cut. */
export const isSliding = shallowRef(false)
export const pageShown = defineEvent<Page>('page show')

export const definitionOf = (url: string) => definitions.get(splitAddress(url)[0])
export const isTab = (url: string) => definitionOf(url)?.style.isTabBar === true

/**
 * Comes before each move to the page. Resolves once its code is here, or once the wait for that is felt: the page then
 * opens without it. Rejects for an unknown page, and for one whose code cannot be fetched.
 */
export async function prepare(url: string) {
  const definition = definitionOf(url)
  if (!definition) throw new KitError('navigate', `page "${url}" is not found`)
  const patience = new Promise(resolve => setTimeout(resolve, topPage.value ? FELT_WAIT_MS : 0))
  await Promise.race([fetchComponent(definition), patience]).catch(cause => {
    throw new KitError('navigate', `page "${url}" could not be loaded`, { cause })
  })
}

export function showPage(page: Page) {
  if (page.isShown || !page.isReady || !page.isTop || !isAppInForeground()) return
  page.isShown = true
  pageShown.emit(page)
  fire(page, 'onShow')
}

export function hidePage(page: Page) {
  if (!page.isShown) return
  page.isShown = false
  fire(page, 'onHide')
}

function unloadPage(page: Page) {
  page.isShown = false
  fire(page, 'onUnload')
}

/** So that a screen reader goes on with this page. One that has focused a field of its own is left alone. */
export function takeFocus(page: Page) {
  const root = activeRoot()
  if (messages.questions.length > 0 || root?.contains(document.activeElement)) return
  const target = root?.matches('.page') ? page.scroller : root
  target?.focus({ preventScroll: true })
}

export function hideCoveredPages() {
  for (const page of livePages) page.isCovered = !page.isTop
}

/** Tab pages keep their state off the stack too, unless `keepTabs` is false: then everything is built anew. */
export async function settle(wanted: StackEntry[], { keepTabs = true, slides = true } = {}) {
  const entry = wanted.at(-1)
  const definition = entry && definitionOf(entry.url)
  if (!definition) return
  const kept = keepTabs ? livePages.find(page => page.id === entry.id) : undefined
  const next = kept ?? createPage(entry, definition.style)
  const previous = topPage.value
  const stays = (page: Page) =>
    keepTabs && (isTab(page.url) || wanted.slice(-LIVE_PAGES).some(({ id }) => id === page.id))

  if (previous && previous !== next) {
    if (stays(previous)) hidePage(previous)
    previous.isTop = false
  }
  const [staying, leaving] = [livePages.filter(stays), livePages.filter(page => !stays(page))]
  for (const page of leaving.reverse()) unloadPage(page)

  const isPush = entries.value.length > 0 && wanted.length > entries.value.length
  const isPop = wanted.length < entries.value.length && entries.value[wanted.length - 1]?.id === entry.id
  isSliding.value = slides && keepTabs && (isPop || (isPush && next.style.animationType !== 'none'))

  // Its code may have come while the page was covered.
  next.component ??= componentOf(definition)
  // A tab page lives as long as the app does: one that has thrown gets a new try whenever the user comes back to it.
  Object.assign(next, { depth: wanted.length, isTop: true, isCovered: false, hasThrown: false })
  entries.value = wanted
  livePages.splice(0, livePages.length, ...staying, ...(kept ? [] : [next]))
  // What a page slides over is seen until it has arrived, however long a slow phone takes for its first drawing.
  if (!(isSliding.value && isPush)) hideCoveredPages()
  document.title = next.style.title || 'Voltara'
  await nextTick()
  if (previous) takeFocus(next)
  showPage(next)
}
