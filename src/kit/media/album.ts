import { askHostFiles, extensionOf, readFile, toHostFile } from '../files'
import { hostFiles } from '../host/files'
import type { MediaType } from './types'

const DOWNLOAD_START_MS = 60_000

/** Hands a local file to the browser as a download. A link to another site would only be shown. */
export async function offerDownload(path: string, nameOf: (extension: string) => string) {
  const bytes = await readFile(path)
  const href = URL.createObjectURL(bytes)
  Object.assign(document.createElement('a'), { href, download: nameOf(extensionOf(bytes)) }).click()
  setTimeout(() => URL.revokeObjectURL(href), DOWNLOAD_START_MS)
}

/** Into the phone's album. A plain browser has none, and downloads the file. */
export async function saveFile(call: string, path: string, mediaType: MediaType) {
  const files = hostFiles()
  if (!files) return offerDownload(path, extension => `${mediaType}-${Date.now()}.${extension}`)
  const source = await toHostFile(path)
  await askHostFiles(call, answer => files.saveToAlbum(source, mediaType, answer))
}
