import { KitError } from '../error'
import { askHostFiles, extensionOf, readFile, toHostFile } from '../files'
import { hostFiles } from '../host/files'
import type { MediaType } from './types'

const DOWNLOAD_START_MS = 60_000

/** A browser only shows what lies on another site, so that gets a tab of its own instead of replacing the app. */
export function downloadLink(href: string, download: string) {
  const link = Object.assign(document.createElement('a'), { href, download })
  if (link.protocol.startsWith('http') && link.origin !== location.origin) link.target = '_blank'
  if (['http:', 'https:', 'blob:', 'data:'].includes(link.protocol)) link.click()
  else throw new KitError('downloadLink', 'address not allowed')
}

/** Hands a local file to the browser as a download. */
export async function offerDownload(path: string, nameOf: (extension: string) => string) {
  const bytes = await readFile(path)
  const href = URL.createObjectURL(bytes)
  downloadLink(href, nameOf(extensionOf(bytes)))
  setTimeout(() => URL.revokeObjectURL(href), DOWNLOAD_START_MS)
}

/** Into the phone's album. A plain browser has none, and downloads the file. */
export async function saveFile(call: string, path: string, mediaType: MediaType) {
  const files = hostFiles()
  if (!files) return offerDownload(path, extension => `${mediaType}-${Date.now()}.${extension}`)
  const source = await toHostFile(path)
  await askHostFiles(call, answer => files.saveToAlbum(source, mediaType, answer))
}
