import { availableParallelism } from 'node:os'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import icons from 'unplugin-icons/vite'
import components from 'unplugin-vue-components/vite'
import { defineConfig } from 'vitest/config'
import { bundles, compileHint } from './build/bundles.ts'
import { firstScripts } from './build/first-scripts.ts'
import { warnOfSampleSettings } from './build/sample-settings.ts'
import { sandbox } from './build/sandbox.ts'
import { SCRIPT_TARGETS, STYLE_TARGETS } from './build/targets.ts'
import { responsiveUnit } from './build/unit.ts'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))
const port = Number(process.env.PORT ?? 5173)

// Under "production", which npm sets for whoever omits development packages, Vitest finds no modules of Node.
if (process.env.VITEST) process.env.NODE_ENV = 'test'

export default defineConfig({
  plugins: [
    // Everything is written with `setup`, the controls taken from Vant too.
    vue({ features: { optionsAPI: false } }),
    components({
      // Its `globs` find nothing in a folder such as "voltara (1)".
      dirs: 'src/tamsel/{components,blocks,ui}',
      // Only s-… and su-… are tags; their parts are imported.
      excludeNames: /^(?!Su?[A-Z])/,
      // A full path would end at the quote in a folder such as "Tom's work".
      importPathTransform: path => path.replace(/.*(?=\/tamsel\/)/, '@'),
      dts: 'src/components.d.ts',
      syncMode: 'overwrite',
    }),
    icons({
      scale: 1,
      defaultClass: 'icon',
      iconCustomizer(_collection, _icon, attributes) {
        attributes['aria-hidden'] = 'true'
      },
    }),
    firstScripts(),
    sandbox(),
    warnOfSampleSettings(),
  ],
  resolve: {
    alias: [
      { find: '@', replacement: folder('src') },
      { find: '#sandbox', replacement: folder('sandbox') },
      // Its main file is no ES module. The helpers that unwrap it would be one more file for every page with a date.
      { find: /^dayjs$/, replacement: 'dayjs/esm/index.js' },
    ],
  },
  css: { transformer: 'lightningcss', lightningcss: { targets: STYLE_TARGETS, visitor: responsiveUnit } },
  // Found late, a library of the simulated phone would reload the first page under the user's hands.
  optimizeDeps: { entries: ['index.html', 'sandbox/{phone,workbench}/index.ts'] },
  server: { port, strictPort: true },
  preview: { port, strictPort: true },
  build: {
    target: SCRIPT_TARGETS,
    // Older Safaris fetch ahead by `preload` instead, which needs no polyfill.
    modulePreload: { polyfill: false },
    license: { fileName: 'third-party-libraries.md' },
    rolldownOptions: {
      // `this.name = …`, as fields were written before browsers had them, and no helpers that define each.
      transform: { assumptions: { setPublicClassFields: true } },
      output: { codeSplitting: { groups: bundles }, postBanner: compileHint },
    },
  },
  test: {
    include: ['{src,sandbox}/**/*.test.ts'],
    environment: 'jsdom',
    setupFiles: 'sandbox/streams.ts',
    pool: 'vmThreads',
    // With a single worker, as on two cores, all files would share one set of modules, and mocks of one would miss.
    maxWorkers: availableParallelism() < 4 ? 2 : undefined,
    vmMemoryLimit: '600MB',
    silent: 'passed-only',
    testTimeout: 20_000,
    server: { deps: { inline: ['vant'] } },
  },
})
