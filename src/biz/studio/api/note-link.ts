import { NOTE_HOST, NOTE_SHORT_LINK_HOST } from '../settings'

const IDEOGRAPHS = '\\u3400-\\u4dbf\\u4e00-\\u9fff\\uf900-\\ufaff'
const literally = (host: string) => host.replaceAll('.', '\\.')

// The look-ahead also refuses letters and digits, or the match would give up its last one to get past an ideograph.
const SHORT_LINK = new RegExp(`https?://${literally(NOTE_SHORT_LINK_HOST)}/o/[a-z\\d]+(?![a-z\\d${IDEOGRAPHS}])`, 'i')
const SITE_LINK = new RegExp(`https?://(?:www\\.)?${literally(NOTE_HOST)}/[^\\s${IDEOGRAPHS}"'<>，。！？、；;]*`, 'i')

/** The first link to a note in a pasted share text; a short link goes before one to the site. */
export function extractFirstHttpUrl(pasted: unknown) {
  const text = String(pasted ?? '')
  return SHORT_LINK.exec(text)?.[0] ?? SITE_LINK.exec(text)?.[0].replace(/[)\]}>）】》]+$/, '') ?? ''
}
