// What a message's `content` says. It comes from the other side, so it is only ever drawn as text.
import { CHAT_CONTENT_TYPE, CHAT_EMOJIS, type KefuMessage } from '@/tamsel/api/promotion/kefu'
import { formatDateText, timeFrom } from '@/tamsel/helper/date'
import { fieldsOf } from '@/tamsel/helper/record'

export type ChatEmoji = (typeof CHAT_EMOJIS)[number]

const EMOJIS_A_PAGE = 21

export const CHAT_EMOJI_PAGES = Array.from({ length: Math.ceil(CHAT_EMOJIS.length / EMOJIS_A_PAGE) }, (_, page) =>
  CHAT_EMOJIS.slice(page * EMOJIS_A_PAGE, (page + 1) * EMOJIS_A_PAGE),
)

export const emojiPath = ({ file }: ChatEmoji) => `/static/img/chat/emoji/${file}`

/** The fields of a JSON text; none when it is no JSON record. */
export function parseJsonContent(content: string | undefined) {
  try {
    return fieldsOf(JSON.parse(content ?? ''))
  } catch {
    return {}
  }
}

/** A text or a picture may also come bare, without its JSON record. */
export const contentField = ({ content }: Pick<KefuMessage, 'content'>, field: 'text' | 'picUrl') =>
  String(parseJsonContent(content)[field] ?? content ?? '')

/** "好[微笑][加急]" → "好", the emoji, "[加急]" */
export const textPieces = (text: string): (string | ChatEmoji)[] =>
  text
    .split(/(\[[^[\]]+\])/)
    .filter(Boolean)
    .map(piece => CHAT_EMOJIS.find(({ name }) => name === piece) ?? piece)

/** The date over a message, where it is a different while ago than the one before it. */
export function dateLine(message: KefuMessage, older: KefuMessage | undefined, now = Date.now()) {
  if (!older || message.contentType === CHAT_CONTENT_TYPE.SYSTEM) return ''
  return timeFrom(older.createTime, now) === timeFrom(message.createTime, now) ? '' : formatDateText(message.createTime)
}
