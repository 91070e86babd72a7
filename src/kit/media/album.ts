import { askHostFiles, extensionOf, readFile, toHostFile } from '../files'
import { hostFiles } from '../host-files'
import type { MediaType } from './types'

const DOWNLOAD_START_MS = 60_000

async function offerDownload(path: string, mediaType: MediaType) {
  const bytes = await readFile(path)
  const href = URL.createObjectURL(bytes)
  const download = `${mediaType}-${Date.now()}.${extensionOf(bytes)}`
  Object.assign(document.createElement('a'), { href, download }).click()
  setTimeout(() => URL.revokeObjectURL(href), DOWNLOAD_START_MS)
}

/** Into the phone's album. A plain browser has none, and downloads the file. */
export async function saveFile(call: string, path: string, mediaType: MediaType) {
  const files = hostFiles()
  if (!files) return offerDownload(path, mediaType)
  const source = await toHostFile(path)
  await askHostFiles(call, answer => files.saveToAlbum(source, mediaType, answer))
}
