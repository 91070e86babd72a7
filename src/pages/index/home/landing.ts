import type { Query } from '@/kit/pages'
import { decryptSpm } from '@/tamsel/platform/spm'
import { go } from '@/tamsel/router'

function decoded(text = '') {
  try {
    return decodeURIComponent(text)
  } catch {
    return ''
  }
}

/** What a link to the home page asks for. A scanned code packs one key into `scene`: "spm%3D…". */
export function readLanding(query: Query) {
  const [key, value] = decoded(query.scene).split('=')
  const { spm = '', page }: Query = key && value ? { ...query, [key]: value } : query
  return { spm, page: decoded(page) }
}

export function followLanding(query: Query) {
  const { spm, page } = readLanding(query)
  if (spm) decryptSpm(spm)
  if (page) go(page)
}
