// The phone's files. They last as long as the page does.
const APP_ROOT = 'file:///data/voltara'

const files = new Map<string, { bytes: Blob; webUrl: string }>()

/** "_doc/a.png" and "/data/voltara/doc/a.png" → "file:///data/voltara/doc/a.png" */
export const fullPath = (path: string) => path.replace(/^\//, 'file:///').replace(/^_/, `${APP_ROOT}/`)

export const fileAt = (path: string) => files.get(fullPath(path))

export function storeFile(path: string, bytes: Blob) {
  deleteFile(path)
  files.set(fullPath(path), { bytes, webUrl: URL.createObjectURL(bytes) })
  return fullPath(path)
}

export function deleteFile(path: string) {
  const file = fileAt(path)
  if (file) URL.revokeObjectURL(file.webUrl)
  return files.delete(fullPath(path))
}
