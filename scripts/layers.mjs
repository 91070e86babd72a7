// Doors open one way: pages → components, biz → tamsel → kit. This compares each importer's room with its target's.
import { readdirSync, readFileSync } from 'node:fs'
import { posix } from 'node:path'

const FLOORS = { kit: 0, tamsel: 1, biz: 2, components: 2, pages: 3 }
const IMPORT = /\b(?:from|import)\s*\(?\s*['"]([^'"]+)['"]/g

function resolve(file, specifier) {
  if (specifier.startsWith('@/')) return `src/${specifier.slice(2)}`
  if (specifier.startsWith('#sandbox/')) return specifier.slice(1)
  if (specifier.startsWith('.')) return posix.join(posix.dirname(file), specifier)
  return undefined
}

function objection(file, specifier) {
  const [, room, area] = file.split('/')
  if (/^vant\b/.test(specifier) && area !== 'ui' && room !== 'kit') return 'Vant is used through the su-… controls'
  const target = resolve(file, specifier)
  if (!target) return undefined
  const [root, targetRoom, targetArea] = target.split('/')
  if (root !== 'src') return file.endsWith('.test.ts') ? undefined : 'the app imports nothing from outside src'
  if (FLOORS[targetRoom] > FLOORS[room]) return `${room} must not import ${targetRoom}`
  if (targetRoom !== 'pages' || room === 'main.ts') return undefined
  if (target.endsWith('.vue') && !target.includes('/components/')) return 'nothing imports a page'
  return room === 'pages' && area === targetArea ? undefined : `only pages/${targetArea} imports from its own folder`
}

const faults = readdirSync('src', { recursive: true })
  .map(name => `src/${name.replaceAll('\\', '/')}`)
  .filter(file => /\.(ts|vue)$/.test(file) && !file.endsWith('.d.ts'))
  .flatMap(file =>
    [...readFileSync(file, 'utf8').matchAll(IMPORT)].flatMap(([, specifier]) => {
      const reason = objection(file, specifier)
      return reason ? [`${file} imports ${specifier}: ${reason}`] : []
    }),
  )

for (const fault of faults) console.error(fault)
process.exitCode = faults.length ? 1 : 0
