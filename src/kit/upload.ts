import { localAddress } from './address'
import { KitError } from './error'
import { extensionOf, readFile } from './files'
import { openWhileMoving } from './network'

interface Sending {
  url: string
  header?: Record<string, string>
  onProgress?: (percent: number) => void
}

// Only XMLHttpRequest reports the progress of an upload.
function sendBytes(method: string, body: Blob | FormData, { url, header = {}, onProgress }: Sending) {
  return new Promise<{ statusCode: number; data: string }>((resolve, reject) => {
    const xhr = new XMLHttpRequest()
    xhr.open(method, localAddress(url))
    openWhileMoving(xhr, xhr.upload)
    for (const [field, value] of Object.entries(header)) xhr.setRequestHeader(field, value)
    xhr.upload.onprogress = ({ loaded, total }) => total && onProgress?.(Math.round((loaded / total) * 100))
    xhr.onload = () => resolve({ statusCode: xhr.status, data: xhr.responseText })
    xhr.onerror = () => reject(new KitError('uploadFile', 'no answer'))
    xhr.ontimeout = () => reject(new KitError('uploadFile', 'timeout'))
    xhr.send(body)
  })
}

export interface Upload extends Sending {
  /** A local file, as the choosers give it. */
  filePath: string
  /** The multipart field that holds the file. */
  name: string
  formData?: Record<string, string>
}

/** A multipart POST. It resolves for every HTTP status, with the body as text. */
export async function uploadFile({ filePath, name, formData = {}, ...sending }: Upload) {
  const file = await readFile(filePath)
  const form = new FormData()
  for (const [field, value] of Object.entries(formData)) form.append(field, value)
  form.append(name, file, `upload.${extensionOf(file)}`)
  return sendBytes('POST', form, sending)
}

/** The bytes as the whole body of a PUT. It resolves for every HTTP status. */
export const putBytes = (bytes: Blob, sending: Sending) => sendBytes('PUT', bytes, sending)
