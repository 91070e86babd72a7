import { localAddress } from './address'
import { KitError } from './error'
import { writeTempFile } from './files'
import { openWhileMoving } from './network'

export interface DownloadProgress {
  downloadedBytes: number
  /** 0 when the server doesn't say. */
  totalBytes: number
}

interface Download {
  url: string
  /** For the whole file. Without it the download lasts for as long as its bytes move. */
  timeout?: number
  onProgress?: (progress: DownloadProgress) => void
  signal?: AbortSignal
}

function fetchBytes({ url, timeout, onProgress, signal }: Download) {
  return new Promise<{ statusCode: number; bytes: Blob }>((resolve, reject) => {
    const xhr = new XMLHttpRequest()
    xhr.open('GET', localAddress(url))
    xhr.responseType = 'blob'
    if (timeout) xhr.timeout = timeout
    else openWhileMoving(xhr)
    xhr.onprogress = ({ loaded, total }) =>
      xhr.status === 200 && onProgress?.({ downloadedBytes: loaded, totalBytes: total })
    xhr.onload = () => resolve({ statusCode: xhr.status, bytes: xhr.response })
    xhr.onerror = () => reject(new KitError('downloadFile', 'no answer'))
    xhr.ontimeout = () => reject(new KitError('downloadFile', 'timeout'))
    xhr.onabort = () => reject(new KitError('downloadFile', 'abort'))
    signal?.addEventListener('abort', () => xhr.abort())
    xhr.send()
  })
}

/** Resolves for every HTTP status. Only 200 leaves a temporary file, which is the caller's to remove. */
export async function downloadFile(download: Download) {
  const { statusCode, bytes } = await fetchBytes(download)
  return { statusCode, tempFilePath: statusCode === 200 ? await writeTempFile(bytes) : undefined }
}
