/*
 * Sends and reads the messages of a chat between a member and the shop's staff, and names the
 * codes that its messages and pushes carry. A message travels as two fields: `contentType` tells
 * how the text in `content` has to be read. Earlier messages come in batches through
 * `getKefuMessageList`, while a push can bring a new one as text.
 */
import { LOGIN, LOGIN_NO_LOADING, narrated } from '@/tamsel/api/options'
import { type Id, request, requestList } from '@/tamsel/request'

/**
 * The code has to be checked before `content` is parsed: 1 goes with JSON such as `{"text":"hi"}`,
 * but under 5 the content is plain text, on which `JSON.parse` would normally throw.
 */
export const CHAT_CONTENT_TYPE = { TEXT: 1, IMAGE: 2, PRODUCT: 3, ORDER: 4, SYSTEM: 5 } as const
export const CHAT_SENDER_TYPE = { MEMBER: 1, ADMIN: 2 } as const

/**
 * A push of this type needs two parses: its `content` gives the message, and that message's own
 * `content` is JSON text again unless it is a system notice.
 */
export const CHAT_PUSH_NEW_MESSAGE = 'kefu_message_type'
export const CHAT_PUSH_ADMIN_READ = 'kefu_message_read_status_change'

export interface KefuPush {
  type?: string
  /** Of a new message, the JSON text of a `KefuMessage`. */
  content?: string
}

export interface KefuMessageDraft {
  contentType: number
  /** JSON text of `{ text }`, `{ picUrl }`, the goods or the order; a system notice is plain text. */
  content: string
}

export interface KefuMessage extends KefuMessageDraft {
  id: Id
  senderType: number
  senderAvatar: string
  createTime: number
}

/**
 * To go further back, pass the time of the last row received, which is the oldest because the list
 * is newest first. A message's `createTime` is a number, so it must be formatted as date text
 * first.
 */
export interface KefuMessageQuery {
  no: number
  limit: number
  /** Asks for the messages older than this date text. */
  createTime?: string
}

/**
 * Resolves to the new message's id alone, not to a `KefuMessage`; sender and time are not part of
 * the draft.
 */
export const sendKefuMessage = (data: KefuMessageDraft) =>
  request<Id>({
    url: '/promotion/kefu-message/send',
    method: 'POST',
    data,
    custom: { ...LOGIN, ...narrated('发送中', '发送成功') },
  })

/** Newest first. */
export const getKefuMessageList = (params: KefuMessageQuery) =>
  requestList<KefuMessage>({ url: '/promotion/kefu-message/list', method: 'GET', params, custom: LOGIN_NO_LOADING })

/** `name` is the token as it stands in a message's text. */
export const CHAT_EMOJIS = [
  { name: '[微笑]', file: 'slightly-smiling-face.png' },
  { name: '[大笑]', file: 'grinning-face-with-big-eyes.png' },
  { name: '[笑哭]', file: 'face-with-tears-of-joy.png' },
  { name: '[害羞]', file: 'smiling-face-with-smiling-eyes.png' },
  { name: '[色]', file: 'smiling-face-with-heart-eyes.png' },
  { name: '[亲亲]', file: 'face-blowing-a-kiss.png' },
  { name: '[调皮]', file: 'winking-face-with-tongue.png' },
  { name: '[得意]', file: 'smirking-face.png' },
  { name: '[酷]', file: 'smiling-face-with-sunglasses.png' },
  { name: '[思考]', file: 'thinking-face.png' },
  { name: '[疑问]', file: 'face-with-raised-eyebrow.png' },
  { name: '[惊讶]', file: 'astonished-face.png' },
  { name: '[流汗]', file: 'grinning-face-with-sweat.png' },
  { name: '[捂脸]', file: 'person-facepalming.png' },
  { name: '[难过]', file: 'pensive-face.png' },
  { name: '[大哭]', file: 'loudly-crying-face.png' },
  { name: '[委屈]', file: 'pleading-face.png' },
  { name: '[生气]', file: 'pouting-face.png' },
  { name: '[无语]', file: 'expressionless-face.png' },
  { name: '[困]', file: 'sleeping-face.png' },
  { name: '[生病]', file: 'face-with-thermometer.png' },
  { name: '[再见]', file: 'waving-hand.png' },
  { name: '[强]', file: 'thumbs-up.png' },
  { name: '[弱]', file: 'thumbs-down.png' },
  { name: '[鼓掌]', file: 'clapping-hands.png' },
  { name: '[合十]', file: 'folded-hands.png' },
  { name: '[握手]', file: 'handshake.png' },
  { name: '[好的]', file: 'ok-hand.png' },
  { name: '[爱心]', file: 'red-heart.png' },
  { name: '[心碎]', file: 'broken-heart.png' },
  { name: '[玫瑰]', file: 'rose.png' },
  { name: '[咖啡]', file: 'hot-beverage.png' },
  { name: '[蛋糕]', file: 'birthday-cake.png' },
  { name: '[礼物]', file: 'wrapped-gift.png' },
  { name: '[庆祝]', file: 'party-popper.png' },
  { name: '[红包]', file: 'red-envelope.png' },
  { name: '[太阳]', file: 'sun-with-face.png' },
  { name: '[月亮]', file: 'crescent-moon.png' },
  { name: '[快递]', file: 'package.png' },
  { name: '[火箭]', file: 'rocket.png' },
]
