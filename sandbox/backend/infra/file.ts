import { defineArea, refuse } from '../core/area'
import { PICTURE_HOST } from '../core/hosts'
import { nextId, worldState } from '../core/world'

const uploads = worldState(() => new Map<string | undefined, File>())

export default defineArea({
  operations: {
    async 'POST /infra/file/upload'({ world, member, request }) {
      const file = (await request.formData()).get('file')
      if (!file || typeof file === 'string' || !file.size) refuse(1001003002, '文件为空')
      const name = `${member.id}-${nextId(world)}${/\.\w+$/.exec(file.name)?.[0] ?? ''}`
      uploads(world).set(name, file)
      return `https://${PICTURE_HOST}/uploads/${name}`
    },
  },

  files: {
    [`GET ${PICTURE_HOST}/uploads/:name`]({ world, params }) {
      const file = uploads(world).get(params.name)
      return file ? new Response(file, { headers: { 'content-type': file.type } }) : new Response(null, { status: 404 })
    },
  },
})
