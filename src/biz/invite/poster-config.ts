// A member's invite posters and link. Only https pictures and links to our own invitation page get through.
import { getPosterConfig, type PosterEntry } from '@/tamsel/api/member/invite'
import { DEFAULT_H5_BASE } from '@/tamsel/config'
import { fieldsOf } from '@/tamsel/helper/record'
import { textOf } from '@/tamsel/helper/text'
import { type PlatformName, platformName } from '@/tamsel/platform/name'
import { type Answer, isSuccess } from '@/tamsel/request'

export type InvitePoster = Record<'posterId' | 'posterName' | 'posterThumb' | 'posterUrl', string>

export interface InvitePosterConfig {
  /** The first poster's; empty without one. */
  posterUrl: string
  posterUrls: string[]
  posters: InvitePoster[]
  inviteUrl: string
}

const INVITE_LINK_START = `${DEFAULT_H5_BASE}/pages/public/invite?inviteCode=`

export function posterTerminalKind(name: PlatformName) {
  if (name === 'WechatMiniProgram') return 'mini'
  return name === 'H5' || name === 'WechatOfficialAccount' ? 'h5' : 'app'
}

export function httpsUrlOrEmpty(value: unknown) {
  const url = textOf(value)
  return /^https:\/\/[^/?#\s]+([/?#]\S*)?$/.test(url) ? url : ''
}

export function inviteUrlOrEmpty(value: unknown) {
  const url = httpsUrlOrEmpty(value)
  return url.startsWith(INVITE_LINK_START) && /^[\w.~%+-]+$/.test(url.slice(INVITE_LINK_START.length)) ? url : ''
}

export function normalizePosterConfig(answer: Answer<PosterEntry[] | null>): InvitePosterConfig {
  const entries = isSuccess(answer) && Array.isArray(answer.data) ? answer.data.map(fieldsOf) : []
  const posters = new Map<string, InvitePoster>()
  for (const entry of entries) {
    const posterUrl = httpsUrlOrEmpty(entry.posterUrl)
    if (!posterUrl || posters.has(posterUrl)) continue
    const [posterId, posterName] = [textOf(entry.posterId), textOf(entry.posterName)]
    posters.set(posterUrl, { posterId, posterName, posterThumb: httpsUrlOrEmpty(entry.posterThumb), posterUrl })
  }
  const posterUrls = [...posters.keys()]
  const inviteUrl = entries.map(entry => inviteUrlOrEmpty(entry.inviteUrl)).find(Boolean) ?? ''
  return { posterUrl: posterUrls[0] ?? '', posterUrls, posters: [...posters.values()], inviteUrl }
}

export const askForPosters = () => getPosterConfig(posterTerminalKind(platformName()))
