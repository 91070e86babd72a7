import { execFileSync } from 'node:child_process'
import { defineConfig } from '@playwright/test'

// Workers read this file again; they inherit the path instead of looking for it.
process.env.CHROMIUM_PATH ??= execFileSync('sh', ['scripts/chromium.sh'], { stdio: ['ignore', 'pipe', 'inherit'] })
  .toString()
  .trim()

const port = Number(process.env.PORT ?? 4173)
const serve = `vite preview --bypass-lock --port ${port} --outDir dist-e2e --logLevel error`

export default defineConfig({
  testDir: 'e2e',
  fullyParallel: true,
  forbidOnly: !!process.env.CI,
  workers: '75%',
  // On a busy machine a step can outlast the patience of the app itself. The report names what passed at the second try.
  retries: process.env.CI ? 1 : 0,
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: process.env.CI ? 'list' : 'line',
  use: {
    baseURL: `http://localhost:${port}`,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    contextOptions: { reducedMotion: 'reduce' },
    launchOptions: { executablePath: process.env.CHROMIUM_PATH, args: ['--disable-quic'] },
  },
  webServer: {
    // The whole gate has built the app beside its first checks.
    command: process.env.BUILT ? serve : `npm run build:e2e && ${serve}`,
    port,
    timeout: 180_000,
  },
})
