import { readFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { build, type Connect, type Plugin, type PreviewServer, runnerImport, type ViteDevServer } from 'vite'
import { WebSocketServer } from 'ws'
import { documentedHeaders } from './documented-headers.ts'

type Backend = {
  backend: { fetch(request: Request): Response | Promise<Response> }
  admitSocket: typeof import('../sandbox/backend/core/sockets.ts').admitSocket
}

const BACKEND = '/sandbox/backend/core/server.ts'
const PHONE = '/sandbox/phone/index.ts'
const WORKBENCH = '/sandbox/workbench/index.ts'

function serveBackend(load: () => Promise<Backend>): Connect.NextHandleFunction {
  return (request, response, next) => {
    if (!/^\/__(hosts|sandbox)\//.test(request.url ?? '')) return next()
    // With the listener's own `Response` class in place, `Response.json()` would not be an instance of it.
    const options = { overrideGlobalObjects: false }
    load().then(({ backend }) => getRequestListener(backend.fetch, options)(request, response), next)
  }
}

/** Takes the websocket handshakes for the made-up hosts, and leaves Vite its own. */
function serveSockets({ httpServer }: ViteDevServer | PreviewServer, load: () => Promise<Backend>) {
  const sockets = new WebSocketServer({ noServer: true })
  httpServer?.on('upgrade', async (request, connection, head) => {
    if (!request.url?.startsWith('/__hosts/')) return
    connection.on('error', () => connection.destroy())
    const enter = (await load()).admitSocket(new URL(request.url, 'ws://sandbox'), request.headers['x-world'])
    if (!enter) return connection.end('HTTP/1.1 403 Forbidden\r\n\r\n')
    sockets.handleUpgrade(request, connection, head, socket => {
      socket.on('close', enter({ send: text => socket.send(text), cut: () => socket.terminate() }))
      socket.on('message', data => String(data) === 'ping' && socket.send('pong'))
    })
  })
}

function announceAccount(server: ViteDevServer | PreviewServer) {
  const { printUrls } = server
  server.printUrls = () => {
    printUrls()
    server.config.logger.info('  ➜  Account: member 10001, 13800138000, password voltara123, SMS code 123456')
  }
}

function explainTakenPort({ httpServer, config }: ViteDevServer | PreviewServer) {
  httpServer?.on('error', (error: Error & { code?: string; port?: number }) => {
    if (error.code !== 'EADDRINUSE') return
    config.logger.error(`Port ${error.port} is taken. Put another before the command: PORT=${Number(error.port) + 1}`)
    process.exit(1)
  })
}

async function bundlePhone(root: string, alias: Record<string, string>) {
  const bundles = await build({
    root,
    configFile: false,
    logLevel: 'error',
    publicDir: false,
    resolve: { alias },
    build: { write: false, lib: { entry: join(root, PHONE), name: 'phone', formats: ['iife'] } },
  })
  const [bundle] = [bundles].flat()
  if (!bundle || !('output' in bundle)) throw new Error('The simulated phone did not build')
  // A real host that loads the preview keeps its own objects, and what it lacks stays missing.
  return `if (!window.VoltaraRuntime && !window.MrwDirectBridge) {${bundle.output[0].code}}`
}

/**
 * Puts the stand-ins around the app. They are added by the server, never by the build, so the preview runs the very
 * files that ship. Only the workbench needs the app's own modules: development and `--mode e2e` bundle it in.
 */
export function sandbox(): Plugin {
  let hasWorkbench = false
  return {
    name: 'voltara:sandbox',

    configResolved({ command, mode }) {
      hasWorkbench = command === 'serve' || mode === 'e2e'
    },

    transformIndexHtml: {
      order: 'pre',
      async handler(_html, { server }) {
        // Compiling the stand-in takes longer than the app's first calls wait. What is wrong with it, they will tell.
        await server?.ssrLoadModule(BACKEND).catch(() => {})
        return [server && PHONE, hasWorkbench && WORKBENCH].filter(Boolean).map(src => ({
          tag: 'script',
          attrs: { type: 'module', src },
          injectTo: 'head',
        }))
      },
    },

    configureServer(server) {
      announceAccount(server)
      explainTakenPort(server)
      const load = () => server.ssrLoadModule(BACKEND) as Promise<Backend>
      server.middlewares.use(serveBackend(load))
      serveSockets(server, load)
    },

    async configurePreviewServer(server) {
      announceAccount(server)
      explainTakenPort(server)
      const { root, build } = server.config
      const alias = { '@': join(root, 'src'), '#sandbox': join(root, 'sandbox') }
      const { module } = await runnerImport<Backend>(join(root, BACKEND), { root, resolve: { alias } })
      const phone = await bundlePhone(root, alias)
      const file = resolve(root, build.outDir, 'index.html')
      // Read for each answer: a build that is renewed meanwhile has other files.
      const page = () => readFileSync(file, 'utf8').replace('<head>', '<head><script defer src="/__phone.js"></script>')
      const pageHeaders = { 'content-type': 'text/html; charset=utf-8', ...documentedHeaders('h5') }
      server.middlewares.use(serveBackend(async () => module))
      serveSockets(server, async () => module)
      server.middlewares.use((request, response, next) => {
        const isPage = request.headers.accept?.includes('text/html') && !/^[^?]*\.\w+(\?|$)/.test(request.url ?? '')
        if (request.url === '/__phone.js') response.setHeader('content-type', 'text/javascript').end(phone)
        else if (isPage) response.writeHead(200, pageHeaders).end(page())
        else next()
      })
    },
  }
}
