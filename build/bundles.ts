// Which modules travel together. Left alone, whatever two pages share becomes a file of its own, and a page needs dozens
// of them. By these rules it needs its own script and style, and those of its area, of `shared` and of `common`.
// A bundle imports only from those listed before it in `bundles`, so they cannot run in a circle.
import type { Rolldown } from 'vite'

type Graph = Rolldown.ChunkingContext

/** Besides home: where most links from outside lead, and the first launch. Neither waits for what only others share. */
const FIRST_SCREEN = /\/src\/(pages\/goods\/index|tamsel\/startup\/privacy-consent)\.vue$/

/** A few kB each, and wanted all over the app. Any other library is fetched only by the pages that use it. */
const EVERYDAY_LIBRARY = /\/node_modules\/(@?vant|dayjs|big\.js|uqr|gcoord|eventsource-parser)\//

/** Vant's one entry leads to all its controls, so the graph cannot tell who uses which. They follow their importers. */
const isVant = (id: string) => /\/node_modules\/@?vant\//.test(id)

type Module = Pick<Rolldown.ModuleInfo, 'id' | 'isEntry' | 'importers' | 'importedIds' | 'dynamicImporters'>

/** Walking the graph is most of a build's time unless each question about a module is asked once. */
function onceEach<Answer>(ask: (graph: Graph, id: string) => Answer) {
  const known = new Map<string, Answer>()
  return (graph: Graph, id: string) => {
    if (!known.has(id)) known.set(id, ask(graph, id))
    return known.get(id) as Answer
  }
}

/** A copy, because every field of the bundler's own record is a call into it. */
const moduleOf = onceEach((graph, id): Module => {
  const { isEntry = false, importers = [], importedIds = [], dynamicImporters = [] } = graph.getModuleInfo(id) ?? {}
  return { id, isEntry, importers, importedIds, dynamicImporters }
})

/** The module, and all that it imports or that import it, however indirectly. Lazy imports are not followed. */
function reach(graph: Graph, id: string, along: 'importers' | 'importedIds') {
  const found = new Set([id])
  for (const each of found) if (!isVant(each)) for (const next of moduleOf(graph, each)[along]) found.add(next)
  return [...found].map(each => moduleOf(graph, each))
}

const isHeavyLibrary = onceEach(
  (graph, id) =>
    id.includes('/node_modules/') &&
    !EVERYDAY_LIBRARY.test(id) &&
    !reach(graph, id, 'importers').some(module => module.isEntry),
)

/** The pages, popups and other lazy parts that need the module; none for one that is to stay out of the bundles. */
const usersOf = onceEach((graph, id) => {
  if (isVant(id) || reach(graph, id, 'importedIds').some(module => isHeavyLibrary(graph, module.id))) return []
  return reach(graph, id, 'importers').filter(module => module.dynamicImporters.length > 0)
})

/** The areas that are not named by their folder. The mall's offers share pages/activity with the energy activity. */
const AREAS = Object.entries({
  ai: /\/src\/pages\/(work-detail|user-extra)\//,
  energy: /\/src\/pages\/(quantum\/|activity\/(?!index\.vue|groupon\/|point\/|reward\/|seckill\/))/,
})

/** "ai" for pages/ai-home and pages/ai-works. */
const areaOf = ({ id }: Module) =>
  AREAS.find(([, folders]) => folders.test(id))?.[0] ?? id.match(/\/src\/pages\/([a-z]+)/)?.[1]

function onlyArea(users: Module[]) {
  const [area, ...others] = new Set(users.map(areaOf))
  return others.length === 0 ? area : undefined
}

const isAskedForAtLaunch = (user: Module) =>
  user.dynamicImporters.some(importer => importer.includes('/src/tamsel/startup/'))

/** A rule for modules with at least two users: it names their bundle, or passes them on. */
const shareBy = (rule: (users: Module[]) => string | false | undefined): Rolldown.CodeSplittingGroup => ({
  debugName: 'shared by pages',
  minShareCount: 2,
  name(id, graph) {
    const users = usersOf(graph, id)
    return (users.length > 1 && rule(users)) || null
  },
})

const inOrder = (groups: Rolldown.CodeSplittingGroup[]) =>
  groups.map((group, index) => ({ ...group, priority: groups.length - index }))

export const bundles = inOrder([
  { name: 'libraries', test: /node_modules/, tags: ['$initial'] },
  { name: 'app', tags: ['$initial'] },
  // The update check of every launch must not fetch the two large bundles while the first page is still loading.
  shareBy(users => users.some(isAskedForAtLaunch) && 'launch'),
  shareBy(users => users.some(({ id }) => FIRST_SCREEN.test(id)) && 'common'),
  shareBy(users => !onlyArea(users) && 'shared'),
  shareBy(users => `area-${onlyArea(users)}`),
])

/**
 * Chromium from 136 on compiles a file that begins so as a whole, beside the main thread, while it arrives. Otherwise each
 * function waits for its first call. Only the first script is worth it: of any other file, much may never run.
 */
export const compileHint = ({ isEntry, name }: Rolldown.RenderedChunk) =>
  isEntry || name === 'libraries' ? '//# allFunctionsCalledOnLoad' : ''
