import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'

export const median = values => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)]

/** The gzipped sizes, in kB, of what a build loads first and of its pages. */
export function bundleSizes(outDir) {
  const chunks = JSON.parse(readFileSync(join(outDir, '.vite/manifest.json'), 'utf8'))
  const size = files => files.reduce((sum, file) => sum + gzipSync(readFileSync(join(outDir, file))).length, 0) / 1000

  function withImports(name, found = new Set()) {
    if (found.has(name)) return found
    found.add(name)
    for (const imported of chunks[name].imports ?? []) withImports(imported, found)
    return found
  }

  const first = withImports('index.html')
  const scriptsOf = names => [...names].map(name => chunks[name].file)
  const pages = Object.keys(chunks).filter(name => name.startsWith('src/pages/') && !name.includes('/components/'))
  const beyondFirst = page => [...withImports(page)].filter(name => !first.has(name))

  return {
    firstScript: size(scriptsOf(first)),
    firstStyle: size([...first].flatMap(name => chunks[name].css ?? [])),
    medianPage: median(pages.map(page => size([chunks[page].file]))),
    medianPageWithShared: median(pages.map(page => size(scriptsOf(beyondFirst(page))))),
  }
}
