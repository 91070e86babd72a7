// An operator's servers, answering as docs/nginx.conf has them: the files of the app, and the stand-in on its own origins.
import { execFile } from 'node:child_process'
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { type IncomingMessage, request as requestOf, type ServerResponse } from 'node:http'
import { createServer } from 'node:https'
import { type AddressInfo, connect } from 'node:net'
import { extname, join } from 'node:path'
import { promisify } from 'node:util'
import { getMimeType } from 'hono/utils/mime'
import { documentedHeaders } from '../../build/documented-headers'

export const DOMAIN = 'operator.test'
const MADE_UP_DOMAIN = 'voltara.example'

const run = promisify(execFile)
const moved = (text: string) => text.replaceAll(MADE_UP_DOMAIN, DOMAIN)

/** Builds with every address of .env.example moved to the operator's domain, and resolves the build's warnings. */
export async function buildInto(folder: string) {
  const lines = moved(await readFile('.env.example', 'utf8')).matchAll(/^(VITE_\w+)=(.*)$/gm)
  const env = { ...process.env, ...Object.fromEntries([...lines].map(([, name, value]) => [name, value])) }
  const { stderr } = await run('npx', ['vite', 'build', '--bypass-lock', '--outDir', folder], { env })
  return stderr
}

async function selfSigned() {
  const command = `req -x509 -newkey rsa:2048 -nodes -subj /CN=*.${DOMAIN} -keyout -`
  const { stdout } = await run('openssl', command.split(' '))
  return { key: stdout, cert: stdout }
}

async function serveFile(folder: string, request: IncomingMessage, response: ServerResponse) {
  const { pathname } = new URL(request.url ?? '/', 'https://app')
  const file = join(folder, extname(pathname) ? pathname : 'index.html')
  const bytes = await readFile(file).catch(() => undefined)
  response.writeHead(bytes ? 200 : 404, { 'content-type': getMimeType(file) ?? '', ...documentedHeaders('h5') })
  response.end(bytes)
}

interface Setup {
  folder: string
  /** Where the stand-in listens, and the world that it is to answer from. */
  standIn: URL
  world: string
}

export async function startOperator({ folder, standIn, world }: Setup) {
  const serverOf = ({ headers }: IncomingMessage) => headers.host?.split('.')[0] ?? ''
  const pathOf = (request: IncomingMessage) => `/__hosts/${serverOf(request)}.${MADE_UP_DOMAIN}${request.url}`
  const headersOf = ({ headers }: IncomingMessage) => ({
    ...headers,
    host: standIn.host,
    'accept-encoding': 'identity',
    'x-world': world,
  })

  function relay(request: IncomingMessage, response: ServerResponse) {
    const server = serverOf(request)
    const cors = documentedHeaders(server.startsWith('api') ? 'api' : server === 'img' ? 'img' : 'storage')
    if (request.method === 'OPTIONS') return response.writeHead(204, cors).end()

    const target = new URL(pathOf(request), standIn)
    const onward = requestOf(target, { method: request.method, headers: headersOf(request) }, async answer => {
      const type = answer.headers['content-type'] ?? ''
      response.writeHead(answer.statusCode ?? 502, { 'content-type': type, ...cors })
      if (type.includes('json')) response.end(moved(Buffer.concat(await answer.toArray()).toString()))
      else answer.pipe(response)
    })
    request.pipe(onward).on('error', () => response.destroy())
  }

  const server = createServer(await selfSigned(), (request, response) =>
    serverOf(request) === 'h5' ? serveFile(folder, request, response) : relay(request, response),
  )
  server.on('upgrade', (request, socket) => {
    const lines = Object.entries(headersOf(request)).map(([name, value]) => `${name}: ${value}\r\n`)
    const onward = connect(Number(standIn.port), standIn.hostname)
    onward.write(`GET ${pathOf(request)} HTTP/1.1\r\n${lines.join('')}\r\n`)
    socket.pipe(onward).on('error', () => socket.destroy())
    onward.pipe(socket).on('error', () => onward.destroy())
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')

  return { port: (server.address() as AddressInfo).port, stop: () => server.close() }
}
