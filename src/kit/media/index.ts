// Choosing pictures and videos, and saving them to the album.
import { saveFile } from './album'
import { chooseFiles } from './chooser'
import { mediaReplacement } from './replacement'
import type { MediaCalls } from './types'

export { chosenMedia } from './chooser'
export type * from './types'

/** The kit's own calls, whatever has replaced them. */
export const ownMediaCalls: MediaCalls = {
  chooseImage: options => chooseFiles('chooseImage', options),
  chooseMedia: options => chooseFiles('chooseMedia', options),
  saveImageToPhotosAlbum: ({ filePath }) => saveFile('saveImageToPhotosAlbum', filePath, 'image'),
  saveVideoToPhotosAlbum: ({ filePath }) => saveFile('saveVideoToPhotosAlbum', filePath, 'video'),
}

/** Without a replacement the call is made in the same turn: a browser opens its chooser only straight from a tap. */
function run<Result>(call: (calls: MediaCalls) => Promise<Result>) {
  return mediaReplacement()?.(ownMediaCalls).then(call) ?? call(ownMediaCalls)
}

export const chooseImage: MediaCalls['chooseImage'] = options => run(calls => calls.chooseImage(options))

export const chooseMedia: MediaCalls['chooseMedia'] = options => run(calls => calls.chooseMedia(options))

export const saveImageToPhotosAlbum: MediaCalls['saveImageToPhotosAlbum'] = options =>
  run(calls => calls.saveImageToPhotosAlbum(options))

export const saveVideoToPhotosAlbum: MediaCalls['saveVideoToPhotosAlbum'] = options =>
  run(calls => calls.saveVideoToPhotosAlbum(options))
