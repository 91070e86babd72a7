// What lint cannot tell from one file: that doors open one way, that no imports run in a circle, that every page has an
// address, and that every page address in the code leads somewhere.
import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'

const FLOORS = { kit: 0, tamsel: 1, biz: 2, components: 2, pages: 3 }

/** The lower rooms of tamsel, and which of its other rooms each may open at run time. */
const TAMSEL_DOORS = {
  helper: [],
  request: ['helper', 'config', 'platform', 'router/paths'],
  api: ['helper', 'config', 'platform', 'request'],
  stores: ['helper', 'config', 'platform', 'request', 'api'],
  mall: ['helper', 'request', 'api'],
  composables: ['helper', 'config', 'platform', 'request', 'api', 'stores', 'router'],
}

/** Addresses that are no page on purpose. */
const NO_ROUTES = new Set([
  '/pages/active/poster-task/detail',
  '/pages/active/video-task/detail',
  '/pages/benefit/',
  // Former pages of the AI studio, by which the backend still names a zone and a showcase.
  '/pages/women-studio/index',
  '/pages/digital-human-video/index',
])

const IMPORT = /\b(?:import|export)\s+(type\s)?(?:[^'"]*?\bfrom\s*)?['"]([^'"\s]+)['"]|\bimport\(\s*['"]([^'"]+)['"]/g
/** An area's `static/` holds its pictures, and no page. */
const PAGE_ADDRESS = /['"`](\/pages\/(?![\w-]+\/static\/)[\w/-]+)(?![\w/.-])/g

const read = file => readFileSync(file, 'utf8')
const isTest = file => file.endsWith('.test.ts')

const files = readdirSync('src', { recursive: true })
  .map(name => `src/${name.replaceAll('\\', '/')}`)
  .filter(file => /\.(ts|vue)$/.test(file) && !file.endsWith('.d.ts'))

function resolve(file, specifier) {
  if (specifier.startsWith('@/')) return `src/${specifier.slice(2)}`
  if (specifier.startsWith('#sandbox/')) return specifier.slice(1)
  if (specifier.startsWith('.')) return posix.join(posix.dirname(file), specifier)
  return undefined
}

const importsOf = new Map(
  files.map(file => [
    file,
    [...read(file).matchAll(IMPORT)].map(([, isType, eager, lazy]) => ({
      specifier: eager ?? lazy,
      target: resolve(file, eager ?? lazy),
      isType: !!isType,
      isLazy: !!lazy,
    })),
  ]),
)

function objectionInTamsel(room, target) {
  const doors = TAMSEL_DOORS[room]
  if (!doors || [room, ...doors].some(door => `${target}/`.startsWith(`src/tamsel/${door}/`))) return undefined
  return `tamsel/${room} may import only ${['kit', ...doors].join(', ')}`
}

function objection(file, { specifier, target, isType }) {
  const [, room, area] = file.split('/')
  if (/^vant\b/.test(specifier) && area !== 'ui' && room !== 'kit') return 'Vant is used through the su-… controls'
  if (!target) return undefined
  const [root, targetRoom, targetArea] = target.split('/')
  if (root !== 'src') return isTest(file) ? undefined : 'the app imports nothing from outside src'
  if (FLOORS[targetRoom] > FLOORS[room]) return `${room} must not import ${targetRoom}`
  if (room === 'tamsel' && targetRoom === 'tamsel' && !isType && !isTest(file)) return objectionInTamsel(area, target)
  if (targetRoom !== 'pages' || room === 'main.ts') return undefined
  if (target.endsWith('.vue') && !target.includes('/components/')) return 'nothing imports a page'
  return room === 'pages' && area === targetArea ? undefined : `only pages/${targetArea} imports from its own folder`
}

const wrongDoors = () =>
  files.flatMap(file =>
    importsOf.get(file).flatMap(entry => {
      const reason = objection(file, entry)
      return reason ? [`${file} imports ${entry.specifier}: ${reason}`] : []
    }),
  )

/** Types vanish and lazy imports wait, so neither can close a circle. */
function circles() {
  const found = []
  const visited = new Set()
  function visit(file, trail) {
    if (trail.includes(file)) found.push(`Import circle: ${[...trail.slice(trail.indexOf(file)), file].join(' → ')}`)
    if (visited.has(file)) return
    visited.add(file)
    for (const { target, isType, isLazy } of importsOf.get(file)) {
      const next = [target, `${target}.ts`, `${target}/index.ts`].find(name => importsOf.has(name))
      if (next && !isType && !isLazy) visit(next, [...trail, file])
    }
  }
  for (const file of files) visit(file, [])
  return found
}

const declaredIn = name =>
  [...read(`src/tamsel/router/${name}.ts`).matchAll(/'(\/pages\/[^']+)':/g)].map(([, path]) => path)

const routes = new Set(declaredIn('page-manifest'))

const undeclaredPages = () =>
  files
    .filter(file => /^src\/pages\/(?!.*\/components\/).*\.vue$/.test(file))
    .filter(file => !routes.has(file.slice('src'.length, -'.vue'.length)))
    .map(file => `${file} needs its line in tamsel/router/page-manifest.ts: until then its address opens home`)

function deadAddresses() {
  const known = new Set([...routes, ...declaredIn('paths'), ...NO_ROUTES])
  const withoutComments = text => text.replace(/\/\*[\s\S]*?\*\/|<!--[\s\S]*?-->|^\s*\/\/.*/gm, '')
  return files
    .filter(file => !isTest(file))
    .flatMap(file =>
      [...withoutComments(read(file)).matchAll(PAGE_ADDRESS)]
        .filter(([, path]) => !known.has(path))
        .map(([, path]) => `${file} names ${path}, which is neither a route nor an alias`),
    )
}

const faults = [...wrongDoors(), ...circles(), ...undeclaredPages(), ...deadAddresses()]
for (const fault of faults) console.error(fault)
process.exitCode = faults.length ? 1 : 0
