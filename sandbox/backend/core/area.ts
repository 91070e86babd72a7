import type { Member } from './accounts'
import type { World } from './world'

/** What an operation of the stand-in is given. */
export interface Call<Body = unknown> {
  world: World
  /** Query fields; a repeated key arrives joined by ",". */
  query: Record<string, string | undefined>
  /** The `:name` parts of the path. */
  params: Record<string, string | undefined>
  /** The JSON body. Anything else is read from `request`. */
  body: Body
  request: Request
  /** The signed-in member. Reading it without a valid token answers 401, so naming it is the login check. */
  readonly member: Member
  /** The signed-in member, if there is one. */
  readonly viewer: Member | undefined
}

type Routes = Record<`${'GET' | 'POST' | 'PUT' | 'DELETE'} ${string}`, (call: Call<never>) => unknown>

export interface Area {
  /**
   * "GET /product/spu/page" → the envelope's `data`. Return an `Envelope` to word the whole answer, a `Response` to
   * leave the envelope out; call `refuse` for a business error.
   */
  operations?: Routes
  /** "GET img.voltara.example/app-updates/…" → a `Response`, or a value sent as plain JSON: hosts beside the API. */
  files?: Routes
  /** What tests and developers steer with: `POST /__sandbox/<name>` with a JSON body. */
  controls?: Record<string, (world: World, input: never) => unknown>
}

/** The default export of a file under `sandbox/backend` is mounted by itself. */
export const defineArea = (area: Area) => area

/** A whole answer, sent as it stands. Returned or thrown. */
export class Envelope {
  constructor(readonly fields: { code: number; msg: string; data: unknown; [extra: string]: unknown }) {}
}

/** Ends the operation with a business error (HTTP 200). */
export function refuse(code: number, msg: string, data: unknown = null): never {
  throw new Envelope({ code, msg, data })
}

export function pageOf<Item>(items: readonly Item[], { pageNo, pageSize }: Call['query']) {
  const size = Number(pageSize) || 10
  const start = ((Number(pageNo) || 1) - 1) * size
  return { list: items.slice(start, start + size), total: items.length }
}

/** "3,5" → ["3", "5"] */
export const listOf = (field: string | undefined) => field?.split(',').filter(Boolean) ?? []

export const findById = <Item extends { id: number | string }>(items: readonly Item[], id: unknown) =>
  items.find(item => String(item.id) === String(id))

/** The items that "3,5" names, in that order; an unknown id is skipped. */
export const findByIds = <Item extends { id: number | string }>(items: readonly Item[], ids: string | undefined) =>
  listOf(ids)
    .map(id => findById(items, id))
    .filter(item => item !== undefined)
