import { setClipboardText } from '@/kit/clipboard'
import { openUrl } from '@/kit/device'
import { appHost } from '@/kit/host'
import { QQ_GROUP_CARD_LINK, QQ_GROUP_INVITE_URL, QQ_GROUP_NAME, QQ_GROUP_NUMBER } from '@/tamsel/config/partners'
import { withQuery } from '@/tamsel/helper/query'
import { toast } from '@/tamsel/helper/toast'

export interface OfficialQqGroup {
  name: string
  number: string
  /** Shows the group's card in QQ. */
  appScheme: string
  inviteUrl: string
}

/** Each rejects, or throws, when it has not worked. */
interface JoinActions {
  openAppScheme?(link: string): Promise<unknown>
  openHttpsInvite?(url: string): Promise<unknown>
  copyGroupNumber?(number: string): Promise<unknown>
  notify?(text: string): unknown
}

const isGroupNumber = (text: string) => /^\d{5,12}$/.test(text.trim())

export function buildQqGroupCardLink(number: string) {
  const uin = number.trim()
  if (!isGroupNumber(uin)) throw new Error('QQ群号格式不正确')
  return withQuery(QQ_GROUP_CARD_LINK, { src_type: 'internal', version: 1, uin, card_type: 'group', source: 'qrcode' })
}

/** Nothing when the operator has named none: then no page offers it. */
export const OFFICIAL_QQ_GROUP: OfficialQqGroup | undefined = isGroupNumber(QQ_GROUP_NUMBER)
  ? {
      name: QQ_GROUP_NAME,
      number: QQ_GROUP_NUMBER.trim(),
      appScheme: buildQqGroupCardLink(QQ_GROUP_NUMBER),
      inviteUrl: QQ_GROUP_INVITE_URL,
    }
  : undefined

const kitActions = (): JoinActions => ({
  // Without a host an app link seems to open, and nothing happens.
  openAppScheme: appHost() && openUrl,
  openHttpsInvite: openUrl,
  copyGroupNumber: setClipboardText,
  notify: toast,
})

async function works(action: ((text: string) => Promise<unknown>) | undefined, text: string) {
  if (!action || !text) return false
  try {
    await action(text)
    return true
  } catch {
    return false
  }
}

/** Tries QQ, then the invite link, and at last hands the user the group's number. */
export async function joinOfficialQqGroup(actions = kitActions()) {
  if (!OFFICIAL_QQ_GROUP) return undefined
  const { appScheme, inviteUrl, number } = OFFICIAL_QQ_GROUP
  const isOpened = (await works(actions.openAppScheme, appScheme)) || (await works(actions.openHttpsInvite, inviteUrl))
  if (!isOpened) {
    const isCopied = await works(actions.copyGroupNumber, number)
    actions.notify?.(isCopied ? `未能拉起QQ，群号${number}已复制` : `未能拉起QQ，请搜索群号${number}`)
  }
  return OFFICIAL_QQ_GROUP
}
