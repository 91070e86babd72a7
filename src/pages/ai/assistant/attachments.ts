export interface ChatAttachment {
  url: string
  type: 'image' | 'video' | 'audio'
  name: string
}

const withoutQuery = (url: string) => url.split('?')[0] ?? ''

/** "https://host/a/cat.png?w=200" → "cat.png" */
export const fileNameOf = (path: string) => withoutQuery(path).split('/').filter(Boolean).at(-1) ?? ''

/** A message carries only addresses, so their endings have to tell what they are. */
export function attachmentOf(url: string): ChatAttachment {
  const name = fileNameOf(url)
  if (/\.(mp4|mov|webm|mkv|avi|m4v)$/i.test(name)) return { url, name, type: 'video' }
  return { url, name, type: /\.(mp3|wav)$/i.test(name) ? 'audio' : 'image' }
}

export const isImageAttachment = ({ type, url }: ChatAttachment) =>
  type === 'image' || /\.(png|jpe?g|webp|gif|bmp|heic)$/i.test(withoutQuery(url))
