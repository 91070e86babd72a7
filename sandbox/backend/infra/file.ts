/*
 * Keeps uploaded files in the world's memory and serves them from the picture host. Bytes arrive
 * in one of two ways: as a form upload, or by a PUT to the storage host under a path for which a
 * presigned URL was asked first. Both ways fill the same map, keyed by stored name, and the
 * picture route and the create call read from it.
 */
import type { FileRecord, UploadTicket } from '@/tamsel/api/infra/file'
import type { Member } from '../core/accounts'
import { type Call, defineArea, refuse } from '../core/area'
import { PICTURE_HOST } from '../core/hosts'
import { nextId, type World, worldState } from '../core/world'

const STORAGE_HOST = 'storage.voltara.example'
const STORAGE_CONFIG_ID = 1
const TICKET_LIFE_MS = 600_000

const tickets = worldState(() => new Map<string | undefined, { expiresAt: number }>())
const uploads = worldState(() => new Map<string | undefined, Blob>())

const publicUrl = (name: string) => `https://${PICTURE_HOST}/uploads/${name}`

/**
 * The create call recognises a member's own files by the leading id. Only the last extension is
 * kept: "a.tar.gz" from member 10001 becomes "10001-<number>.gz".
 */
const storedName = (world: World, member: Member, fileName = '') =>
  `${member.id}-${nextId(world)}${/\.\w+$/.exec(fileName)?.[0] ?? ''}`

export default defineArea({
  operations: {
    async 'POST /infra/file/upload'({ world, member, request }) {
      const file = (await request.formData()).get('file')
      if (!file || typeof file === 'string' || !file.size) refuse(1001003002, '文件为空')
      const name = storedName(world, member, file.name)
      uploads(world).set(name, file)
      return publicUrl(name)
    },

    'GET /infra/file/presigned-url'({ world, member, query }): UploadTicket {
      const path = storedName(world, member, query.name)
      tickets(world).set(path, { expiresAt: world.now() + TICKET_LIFE_MS })
      return { configId: STORAGE_CONFIG_ID, path, uploadUrl: `https://${STORAGE_HOST}/${path}`, url: publicUrl(path) }
    },

    'POST /infra/file/create'({ world, member, body }: Call<FileRecord>) {
      // The dash matters: without it member 1000 would also own the files of member 10001.
      const isOwn = body.path.startsWith(`${member.id}-`)
      return isOwn && uploads(world).has(body.path) ? nextId(world) : refuse(1001003001, '文件不存在')
    },
  },

  files: {
    async [`PUT ${STORAGE_HOST}/:name`]({ world, params, request }) {
      const ticket = tickets(world).get(params.name)
      if (!ticket || ticket.expiresAt < world.now()) return new Response(null, { status: 403 })
      // The blob takes its type from the request's content-type header, and the picture route
      // sends that type back.
      uploads(world).set(params.name, await request.blob())
      return new Response(null)
    },

    [`GET ${PICTURE_HOST}/uploads/:name`]({ world, params }) {
      const file = uploads(world).get(params.name)
      return file ? new Response(file, { headers: { 'content-type': file.type } }) : new Response(null, { status: 404 })
    },
  },
})
