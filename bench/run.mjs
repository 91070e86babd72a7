// Prints the figures of the production build: those of every file in figures/, or of the files named after `--`.
// Times depend on the machine, and nothing here passes or fails.
import { execFileSync } from 'node:child_process'
import { readdirSync } from 'node:fs'
import { resolve } from 'node:path'
import { chromium } from '@playwright/test'
import vue from '@vitejs/plugin-vue'
import { build, preview } from 'vite'
import { visitor } from './visit.mjs'

const outDir = 'dist-bench'
const everyFile = readdirSync('bench/figures').map(file => file.replace(/\.mjs$/, ''))
const wanted = process.argv.length > 2 ? process.argv.slice(2) : everyFile

await build({ logLevel: 'error', build: { outDir, manifest: true } })
await build({
  configFile: false,
  logLevel: 'error',
  root: 'bench/baseline',
  base: '/baseline/',
  plugins: [vue()],
  build: { outDir: resolve(outDir, 'baseline') },
})

const server = await preview({
  logLevel: 'error',
  build: { outDir },
  preview: { port: Number(process.env.PORT ?? 4180), strictPort: false },
})
const browser = await chromium.launch({ executablePath: execFileSync('sh', ['scripts/chromium.sh']).toString().trim() })

try {
  const visit = visitor(browser, server.resolvedUrls.local[0])
  for (const name of wanted) {
    const { default: measure } = await import(`./figures/${name}.mjs`)
    const figures = Object.entries(await measure({ visit, outDir }))
    for (const [figure, { measured, aim }] of figures) console.log(`${figure}: ${measured}${aim && `, aim ${aim}`}`)
  }
} finally {
  await browser.close()
  await server.close()
}
