import { closeSplashScreen, failSplashScreen, onAppHide, onAppShow } from '../app'
import { KitError } from '../error'
import { hostRuntime, onHostEvent } from '../host'
import { reportMissingFiles } from '../missing-files'
import { catchUserMove, fitBackCatcher, onPopupsChange, stopCatchingBack, uppermostCloser } from './back-catcher'
import { handOver } from './handovers'
import { followHistory, isDead, readSnapshot, startEpoch, travel, writeSnapshot } from './history'
import { fire, type PageDefinition, type StackEntry } from './page'
import { splitAddress } from './query'
import { definitionOf, definitions, entries, hidePage, isTab, prepare, settle, showPage, topPage } from './stack'

/** What a page is opened with, beyond its address. */
export interface Opening extends Pick<StackEntry, 'isTrusted'> {
  /** What the page finds by `usePageHandover`. */
  handover?: unknown
}

let homePath = '/'
let aliases: Record<string, string> = {}

function unaliased(url: string) {
  const [path] = splitAddress(url)
  return (aliases[path] ?? path) + url.slice(path.length)
}

/** A tab page has one lasting id; any other page can be in the stack twice, and ids must not repeat after a reload. */
const entryFor = (url: string): StackEntry => ({
  url,
  id: isTab(url) ? splitAddress(url)[0] : crypto.getRandomValues(new Uint32Array(2)).join('-'),
})

type Link = Pick<URL, 'pathname' | 'search' | 'hash'>

/** What an address of the app asks for. Links may also carry it behind a "#": "/#/pages/goods/index?id=1". */
export const urlIn = ({ pathname, search, hash }: Link) =>
  unaliased(hash.startsWith('#/') ? hash.slice(1) : pathname + search)

/** The page that an address of the app leads to. */
export function pageAt(link: Link) {
  const url = urlIn(link)
  return definitionOf(url) && url
}

const entryForAddressBar = () => entryFor(pageAt(location) ?? homePath)

let lastMove: { name: string; done: Promise<void> } | undefined

/** One move at a time, whatever is tapped. A second tap on the move that is under way joins it. */
function move(name: string, perform: () => Promise<void>) {
  if (name && lastMove?.name === name) return lastMove.done
  const done: Promise<void> = Promise.allSettled([lastMove?.done])
    .then(perform)
    .finally(fitBackCatcher)
    .finally(() => {
      if (lastMove?.done === done) lastMove = undefined
    })
  lastMove = { name, done }
  return done
}

/** Resolves once the page that was last asked for is on the screen, or has been given up. */
export const moveUnderWay = () => lastMove?.done.catch(() => {})

/** A known page fails to open only when its file cannot be fetched. */
export function reportFailedMove(error: unknown) {
  console.error('[Pages] The page did not open', error)
  void reportMissingFiles('页面加载失败，请检查网络后重试')
}

/** The history is asked, not `entries`: the back button may have been pressed while a page was loading. */
const currentStack = () => readSnapshot()?.stack ?? entries.value

/** What a tab page was linked with is done with once a page opens over it. Built anew, it must not follow the link again. */
function endLink() {
  const [path, queryText] = splitAddress(topUrl(currentStack()))
  if (queryText && isTab(path)) writeSnapshot('replaceState', [entryFor(path)])
}

function open(call: 'navigateTo' | 'redirectTo', address: string, { handover, isTrusted }: Opening = {}) {
  const url = unaliased(address)
  return move(`${call} ${url}`, async () => {
    if (isTab(url)) throw new KitError(call, 'can not open a tab page')
    const replaced = call === 'redirectTo' ? currentStack().at(-1)?.id : undefined
    await prepare(url)
    await stopCatchingBack()
    // The user has gone back from the page that was to be replaced, and stays where that led.
    if (replaced && currentStack().at(-1)?.id !== replaced) return
    endLink()
    const stack = [...currentStack().filter(({ id }) => id !== replaced), { ...entryFor(url), isTrusted }]
    writeSnapshot(call === 'navigateTo' ? 'pushState' : 'replaceState', stack)
    handOver(stack, handover)
    await settle(stack)
  })
}

async function restart(url: string, { keepTabs }: { keepTabs: boolean }) {
  await prepare(url)
  await stopCatchingBack()
  await travel(1 - currentStack().length)
  startEpoch()
  const stack = [entryFor(url)]
  writeSnapshot('replaceState', stack)
  handOver(stack)
  await settle(stack, { keepTabs })
}

const pageRefusesBack = (from: 'backbutton' | 'navigateBack') =>
  !!topPage.value && fire(topPage.value, 'onBackPress', { from }).includes(true)

/** The system's back key goes to a dialog first, then to the page's popups, then to the page. */
function isBackKeyTaken() {
  const close = uppermostCloser()
  close?.()
  return !!close || pageRefusesBack('backbutton')
}

const topUrl = (stack: StackEntry[]) => stack.at(-1)?.url ?? homePath

async function leave(pages: number) {
  const stack = currentStack()
  if (stack.length < 2) return restart(homePath, { keepTabs: true })
  const remaining = stack.slice(0, Math.max(1, stack.length - pages))
  // After a reload the pages below the uppermost have yet to be fetched, and that can fail.
  await prepare(topUrl(remaining))
  const steps = currentStack().length - remaining.length
  // The browser's own Back has come meanwhile and led further down.
  if (steps < 0) return
  await travel(-steps)
  writeSnapshot('replaceState', remaining)
  await settle(remaining)
}

/** The browser has moved already; a move that must not happen is undone. */
async function followUser() {
  if (catchUserMove()) return
  const snapshot = readSnapshot()
  const stepsBack = entries.value.length - (snapshot?.stack.length ?? 0)
  if (snapshot && (isDead(snapshot) || (stepsBack > 0 && isBackKeyTaken()))) return travel(stepsBack)
  const stack = snapshot?.stack ?? [entryForAddressBar()]
  writeSnapshot('replaceState', stack)
  await prepare(topUrl(stack)).catch(async error => {
    await travel(stepsBack)
    throw error
  })
  // The browser has shown its own slide, or none was wanted.
  await settle(stack, { slides: false })
}

async function followHostBackKey() {
  if (isBackKeyTaken()) return
  if (topPage.value?.style.isTabBar) hostRuntime()?.quit()
  else await leave(1)
}

/** Opens a page over the current one. Rejects for a tab page and for an unknown path. */
export const navigateTo = (url: string, opening?: Opening) => open('navigateTo', url, opening)

/** Puts a page in place of the current one. Rejects for a tab page and for an unknown path. */
export const redirectTo = (url: string, opening?: Opening) => open('redirectTo', url, opening)

/** Closes every page, the tab pages too, and opens this one afresh. */
export const reLaunch = (url: string) => move(`reLaunch ${url}`, () => restart(unaliased(url), { keepTabs: false }))

/** Opens a page as a link from outside does: a tab page afresh, with its query; any other in place of the current one. */
export const openLinkedPage = (url: string) => (isTab(url) ? reLaunch(url) : redirectTo(url))

/** Closes every page but the tab pages and shows this one as it was left. A query is dropped. */
export function switchTab(url: string) {
  const [path] = splitAddress(unaliased(url))
  return move(`switchTab ${path}`, async () => {
    if (!isTab(path)) throw new KitError('switchTab', 'can only switch to a tab page')
    await restart(path, { keepTabs: true })
  })
}

/** Closes the upper pages, unless the uppermost refuses. The only page of a stack gives way to the home page. */
export const navigateBack = (pages = 1) =>
  move(`navigateBack ${pages}`, async () => {
    if (!pageRefusesBack('navigateBack')) await leave(pages)
  })

export function definePages(pages: Record<string, PageDefinition>) {
  for (const [path, definition] of Object.entries(pages)) definitions.set(path, definition)
}

/** Called first thing: the page that a link opens comes while the app is set up. Whoever opens it hears of a failure. */
export function fetchLinkedPage() {
  definitionOf(location.pathname)
    ?.load()
    .catch(() => {})
}

/** Opens what the address bar or the history names; an unknown path leads home. */
export function startPages(options: { home: string; aliases: Record<string, string> }) {
  homePath = options.home
  aliases = options.aliases
  followHistory(() => void move('', followUser).catch(reportFailedMove))
  onHostEvent('app.backKey', () => void move('', followHostBackKey).catch(reportFailedMove))
  // A move that is under way fits the history at its end.
  onPopupsChange(() => lastMove ?? move('', async () => {}))
  onAppShow(() => topPage.value && showPage(topPage.value))
  onAppHide(() => topPage.value && hidePage(topPage.value))

  return move('', async () => {
    await stopCatchingBack()
    const stack = readSnapshot()?.stack ?? [entryForAddressBar()]
    writeSnapshot('replaceState', stack)
    await prepare(topUrl(stack))
    await settle(stack)
  }).then(closeSplashScreen, failSplashScreen)
}
