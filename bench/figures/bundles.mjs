import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import { median } from '../measures.mjs'

const kB = bytes => `${(bytes / 1000).toFixed(1)} kB gzip`

export default function bundles({ outDir }) {
  const chunks = JSON.parse(readFileSync(join(outDir, '.vite/manifest.json'), 'utf8'))
  const size = files => files.reduce((sum, file) => sum + gzipSync(readFileSync(join(outDir, file))).length, 0)

  function filesOf(name) {
    const needed = new Set([name])
    for (const each of needed) for (const imported of chunks[each].imports ?? []) needed.add(imported)
    return [...needed].flatMap(each => [chunks[each].file, ...(chunks[each].css ?? [])])
  }

  const first = filesOf('index.html')
  // Every launch also checks for updates, whatever page it opens.
  const atLaunch = new Set([...first, ...filesOf('src/tamsel/platform/update/runtime.ts')])
  const pages = Object.keys(chunks)
    .filter(name => name.startsWith('src/pages/') && !name.includes('/components/'))
    .map(name => ({ name, files: filesOf(name).filter(file => !atLaunch.has(file)) }))
  const [neediest] = pages.toSorted((a, b) => b.files.length - a.files.length)

  return {
    'first script': { measured: kB(size(first.filter(file => file.endsWith('.js')))), aim: '92 kB' },
    'first style': { measured: kB(size(first.filter(file => file.endsWith('.css')))), aim: '45 kB' },
    'median page chunk': { measured: kB(median(pages.map(({ name }) => size([chunks[name].file])))), aim: '15 kB' },
    '… with its styles and what it shares': { measured: kB(median(pages.map(({ files }) => size(files)))), aim: '' },
    'most files a page needs': { measured: `${neediest.files.length} (${neediest.name})`, aim: '8' },
  }
}
