import { serveStatic } from '@hono/node-server/serve-static'
import { type Context, Hono } from 'hono'
import { compress } from 'hono/compress'
import { bearerToken, memberOfToken } from './accounts'
import { type Area, type Call, Envelope, refuse } from './area'
import controls from './controls'
import { overNetwork } from './faults'
import { API_HOSTS, API_PATH, PICTURE_HOST } from './hosts'
import { worldNamed } from './world'

export { admitSocket } from './sockets'

type Handler = (call: Call<never>) => unknown

const HOSTS = '/__hosts'
const NOT_AVAILABLE = 501

const modules = import.meta.glob<{ default?: Area }>(['../**/*.ts', '!../core/**', '!../**/*.test.ts'], { eager: true })
const areas = [controls, ...Object.values(modules).flatMap(module => module.default ?? [])]

const worldOf = (context: Context) => worldNamed(context.req.header('x-world'))

async function jsonBody({ req }: Context) {
  const text = req.header('content-type')?.includes('json') ? await req.text() : ''
  return text ? JSON.parse(text) : {}
}

async function readCall(context: Context): Promise<Call<never>> {
  const world = worldOf(context)
  const request = context.req.raw
  return {
    world,
    request,
    params: context.req.param(),
    query: Object.fromEntries(Object.entries(context.req.queries()).map(([key, values]) => [key, values.join(',')])),
    body: (await jsonBody(context)) as never,
    get viewer() {
      return memberOfToken(world, bearerToken(request))
    },
    get member() {
      return memberOfToken(world, bearerToken(request)) ?? refuse(401, '账号未登录')
    },
  }
}

async function respond(handler: Handler, call: Call<never>, wrap: (result: unknown) => unknown) {
  try {
    const result = await handler(call)
    if (result instanceof Response) return result
    return Response.json(result instanceof Envelope ? result.fields : wrap(result ?? null))
  } catch (error) {
    if (error instanceof Envelope) return Response.json(error.fields)
    throw error
  }
}

/** The stand-in backend. "https://api.voltara.example/x" arrives here as "/__hosts/api.voltara.example/x". */
export const backend = new Hono()

// Only whole answers: a compressed stream would hold its events back.
backend.use(`${HOSTS}/*`, compress({ contentTypeFilter: /^application\/json/ }))

function mount(method: string, address: string, handler: Handler, wrap = (result: unknown) => result) {
  backend.on(method, `${HOSTS}/${address}`, async context => {
    const call = await readCall(context)
    const [host = '', ...steps] = context.req.path.slice(HOSTS.length + 1).split('/')
    const path = `/${steps.join('/')}`.replace(API_PATH, '')
    const { query, body } = call
    const logged = { host, method: context.req.method, path, query, body, headers: context.req.header() }
    return overNetwork(call.world, logged, () => respond(handler, call, wrap))
  })
}

function mountOperation(method: string, path: string, handler: Handler) {
  for (const host of API_HOSTS) mount(method, host + API_PATH + path, handler, data => ({ code: 0, msg: '', data }))
}

const split = (route: string) => route.split(' ') as [method: string, path: string]

for (const area of areas) {
  for (const [route, handler] of Object.entries(area.operations ?? {})) mountOperation(...split(route), handler)
  for (const [route, handler] of Object.entries(area.files ?? {})) mount(...split(route), handler)
  for (const [name, control] of Object.entries(area.controls ?? {})) {
    backend.post(`/__sandbox/${name}`, async context => {
      const input = JSON.parse((await context.req.text()) || '{}') as never
      return Response.json((await control(worldOf(context), input)) ?? null)
    })
  }
}

mountOperation('ALL', '/*', () => refuse(NOT_AVAILABLE, '该功能暂未开放'))

backend.get(
  `${HOSTS}/${PICTURE_HOST}/*`,
  serveStatic({ root: 'sandbox/pictures', rewriteRequestPath: path => path.slice(`${HOSTS}/${PICTURE_HOST}`.length) }),
)

// An empty page of the app's origin, where a test prepares storage before the app's first start.
backend.get('/__sandbox/blank', context => context.html('<!doctype html><title>sandbox</title>'))
