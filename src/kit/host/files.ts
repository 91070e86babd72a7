import { hostObject } from '.'

export interface FileOutcome {
  ok: boolean
  message?: string
  /** The host's own name for a failure. */
  code?: string
}

/** `window.VoltaraFiles`: the app's files on the phone. A path is full ("file:///…") or names an app folder ("_doc/…"). */
export interface HostFiles {
  toFullPath(path: string): string
  /** The address under which the web view shows the file, and reads it with `fetch`. */
  toWebUrl(path: string): string
  /** The bytes cross over as a data URL. Missing folders are made. */
  write(path: string, dataUrl: string, answer: (outcome: FileOutcome) => void): void
  remove(path: string, answer: (outcome: FileOutcome) => void): void
  saveToAlbum(path: string, mediaType: 'image' | 'video', answer: (outcome: FileOutcome) => void): void
}

export const hostFiles = () => hostObject<HostFiles>('VoltaraFiles')
