/**
 * Local files. Those of the phone have paths like "file:///…/a.png" or "_doc/a.png". Those that the page holds itself
 * (all of them, in a plain browser) have paths like "blob:…#/a.png" and last until the app closes. Whatever these
 * functions and the choosers give can be read, uploaded, saved and, through `localAddress`, shown.
 */
import { localAddress } from './address'
import { KitError } from './error'
import { type FileOutcome, hostFiles } from './host/files'

export const USER_DATA_PATH = '_doc'

const APP_FOLDER = /^_(doc|documents|downloads|www)\//i

const held = new Map<string, Blob>()

export const fileNameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1)

const ODD_ENDINGS: Record<string, string> = { 'audio/mpeg': 'mp3', 'audio/mp4': 'm4a', 'video/quicktime': 'mov' }

/** "image/svg+xml" → "svg", "audio/x-wav" → "wav", "audio/mpeg" → "mp3" */
export const extensionOf = ({ type }: Blob) => ODD_ENDINGS[type] ?? type.split(/[/+;]/)[1]?.replace(/^x-/, '') ?? 'bin'

/** "_doc/a.png" → "file:///…/a.png". Any other path is full already. */
export const toFullPath = (path: string) => (APP_FOLDER.test(path) && hostFiles()?.toFullPath(path)) || path

/** Gives bytes a path without writing them anywhere. */
export function holdFile(bytes: Blob, name: string) {
  const path = `${URL.createObjectURL(bytes)}#/${name}`
  held.set(path, bytes)
  return path
}

/** The bytes at an address that loads as it stands. Anything but a success rejects; a host's own scheme may know only 0. */
export async function fetchBytes(address: string, options?: RequestInit) {
  const response = await fetch(address, options)
  if (!response.ok && response.status !== 0) throw new Error(`HTTP ${response.status}`)
  return response.blob()
}

/** Reads a local file, or a data URL. */
export async function readFile(path: string): Promise<Blob> {
  const full = toFullPath(path)
  const address = (full.startsWith('/') && hostFiles()?.toWebUrl(full)) || localAddress(full)
  // Without a host nothing lies in an app folder, and the server would answer such a path with the app's own page.
  if (APP_FOLDER.test(address)) throw new KitError('readFile', 'file not found')
  try {
    return held.get(path) ?? (await fetchBytes(address))
  } catch (cause) {
    throw new KitError('readFile', 'file not found', { cause })
  }
}

export async function askHostFiles(call: string, ask: (answer: (outcome: FileOutcome) => void) => void) {
  const { ok, message, code } = await new Promise(ask)
  if (!ok) throw Object.assign(new KitError(call, message ?? 'refused'), { errCode: code })
}

function toDataUrl(bytes: Blob) {
  return new Promise<string>((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(new KitError('writeFile', 'unreadable', { cause: reader.error }))
    reader.readAsDataURL(bytes)
  })
}

/** Writes into an app folder, and resolves the path under which the file is known from now on. */
export async function writeFile(path: string, bytes: Blob) {
  const files = hostFiles()
  if (!files) return holdFile(bytes, fileNameOf(path))
  const dataUrl = await toDataUrl(bytes)
  await askHostFiles('writeFile', answer => files.write(path, dataUrl, answer))
  return toFullPath(path)
}

let tempFiles = 0

export const writeTempFile = (bytes: Blob) =>
  writeFile(`${USER_DATA_PATH}/tmp/${Date.now()}-${++tempFiles}.${extensionOf(bytes)}`, bytes)

/** The file as one that the host can open: what only the page holds is written to the phone first. */
export const toHostFile = async (path: string) =>
  /^(blob|data):/.test(path) ? writeTempFile(await readFile(path)) : toFullPath(path)

export async function removeFile(path: string) {
  const files = hostFiles()
  if (held.delete(path)) URL.revokeObjectURL(path.replace(/#.*/s, ''))
  else if (files) await askHostFiles('removeFile', answer => files.remove(path, answer))
}
