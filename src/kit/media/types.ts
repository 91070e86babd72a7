export type MediaSource = 'album' | 'camera'
export type MediaType = 'image' | 'video'

export interface ChooseOptions {
  /** The most files; 9 when absent. */
  count?: number
  /** With "compressed" alone, large photos are scaled down. */
  sizeType?: ('original' | 'compressed')[]
  /** Both when absent. */
  sourceType?: MediaSource[]
  /** Only files with these endings: ["png", "jpg"]. */
  extension?: string[]
}

export interface ChooseMediaOptions extends ChooseOptions {
  /** Pictures when absent. */
  mediaType?: MediaType[]
}

export interface ChosenFile {
  path: string
  name: string
  size: number
  /** The MIME type; empty when unknown. */
  type: string
  /** A copy that the host's gallery made, to be removed after use. */
  nativeCached?: boolean
}

export interface ChosenMedia {
  tempFilePaths: string[]
  tempFiles: ChosenFile[]
}

/** Each rejects with a `KitError`; when the user backed out, `isCancellation` holds for it. */
export interface MediaCalls {
  chooseImage(options?: ChooseOptions): Promise<ChosenMedia>
  chooseMedia(options?: ChooseMediaOptions): Promise<ChosenMedia>
  saveImageToPhotosAlbum(options: { filePath: string }): Promise<void>
  saveVideoToPhotosAlbum(options: { filePath: string }): Promise<void>
}
