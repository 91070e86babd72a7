import type { HostFiles } from '@/kit/host/files'
import { provideBridgeMethods } from '../bridge'
import { deleteFile, fileAt, fullPath, storeFile } from '../disk'
import { provideHostObject } from '../host'
import { recall, remember } from '../memory'
import { HOSTED } from '../platform'
import { answerLater } from '../script'
import { permissions } from './runtime'

/** What has been saved is remembered under "album", oldest first. */
function saveToAlbum(path: string, mediaType: string) {
  const bytes = fileAt(path)?.bytes
  if (permissions().albumAuthorized === 'denied') {
    return { ok: false, code: 'PERMISSION_DENIED', message: 'authorize: permission denied' }
  }
  if (!bytes) return { ok: false, code: 'FILE_NOT_FOUND', message: '文件不存在' }
  const album = [...recall<object[]>('album', []), { mediaType, type: bytes.type, size: bytes.size }]
  remember('album', album)
  return { ok: true, uri: `content://media/${mediaType}/${album.length}` }
}

provideHostObject<HostFiles>(
  'VoltaraFiles',
  {
    toFullPath: fullPath,
    toWebUrl: path => fileAt(path)?.webUrl ?? path,
    write: (path, dataUrl, reply) =>
      answerLater('writeFile', path, reply, async () => {
        storeFile(path, await (await fetch(dataUrl)).blob())
        return { ok: true }
      }),
    remove: (path, reply) => answerLater('removeFile', path, reply, () => ({ ok: deleteFile(path) })),
    saveToAlbum: (path, mediaType, reply) =>
      answerLater('saveToAlbum', path, reply, () => saveToAlbum(path, mediaType)),
  },
  HOSTED,
)

provideBridgeMethods({
  saveMediaToGallery: (_requestId, path, mediaType) => saveToAlbum(path, mediaType),
  deleteCachedImage: path => ({ ok: deleteFile(path) }),
})
