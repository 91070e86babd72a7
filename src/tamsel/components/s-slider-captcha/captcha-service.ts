// The captcha service words its answers in several ways: bare, inside our envelope, or as our envelope.
import { ecb } from '@noble/ciphers/aes.js'
import { CAPTCHA_PASSED, CAPTCHA_TYPE, check, get } from '@/tamsel/api/infra/captcha'
import { fieldsOf, isRecord } from '@/tamsel/helper/record'
import { answerOf } from '@/tamsel/request'

/** The service counts on a picture of this width, whatever size it is shown in. */
const REFERENCE_WIDTH = 310
/**
 * Counted in bytes, for AES-128, AES-192 and AES-256.
 */
const AES_KEY_LENGTHS = [16, 24, 32]

export interface Puzzle {
  picture: string
  piece: string
  token: string
  /** Empty when the answer goes unencrypted. */
  secretKey: string
}

const isText = (value: unknown): value is string => typeof value === 'string' && value.trim() !== ''
const utf8 = (text: string) => new TextEncoder().encode(text)
const dataUrl = (picture: string) => (picture.startsWith('data:') ? picture : `data:image/png;base64,${picture}`)

/**
 * A piece dropped at 140 on a picture shown 350 wide gives 140 × 310 / 350 = 124.
 */
export const scaleCaptchaOffset = (offset: number, shownWidth: number, referenceWidth = REFERENCE_WIDTH) =>
  Math.round((offset * referenceWidth) / shownWidth)

/**
 * The outer texts go before the inner ones, and `repMsg` before `msg`. Blank texts are skipped, so
 * the user does not get an empty message.
 */
function captchaErrorText(answer: unknown, fallback: string) {
  const outer = fieldsOf(answer)
  const inner = fieldsOf(outer.data)
  return [outer.repMsg, outer.msg, inner.repMsg, inner.msg].find(isText) ?? fallback
}

function puzzleIn(answer: unknown): Puzzle | undefined {
  const { repData, data, code } = fieldsOf(answer)
  // The first candidate that is a record wins. `code === 0 && data` is `false` for any other code,
  // so a puzzle lying directly in the `data` of a failed answer is not used.
  const found = fieldsOf([repData, fieldsOf(data).repData, code === 0 && data].find(isRecord))
  const { originalImageBase64: picture, jigsawImageBase64: piece, token } = found
  const secretKey = isText(found.secretKey) ? found.secretKey : ''
  if (!isText(picture) || !isText(piece) || !isText(token)) return undefined
  // An empty key is allowed and means plain JSON. A key of any other length makes the puzzle a
  // loading fault here, where `ecb` would otherwise throw once the user had dropped the piece.
  if (secretKey && !AES_KEY_LENGTHS.includes(utf8(secretKey).length)) return undefined
  return { picture: dataUrl(picture), piece: dataUrl(piece), token, secretKey }
}

function hasPassed(answer: unknown) {
  const { code, data } = fieldsOf(answer)
  // When `data` is null or absent, the answer itself is judged.
  const result = data ?? answer
  const { repCode } = fieldsOf(result)
  // Code 0 alone is enough only if no `repCode` contradicts it. `{ code: 0, data: null }` passes,
  // while `{ code: 0, data: { repCode: '6111' } }` and `{ code: 0, data: false }` do not.
  return result === true || repCode === CAPTCHA_PASSED || (code === 0 && !repCode && result !== false)
}

function pointJsonOf(x: number, secretKey: string) {
  // Only `x` comes from the drop; `y` is fixed.
  const json = JSON.stringify({ x, y: 5 })
  return secretKey ? btoa(String.fromCharCode(...ecb(utf8(secretKey)).encrypt(utf8(json)))) : json
}

export async function fetchPuzzle(): Promise<{ puzzle: Puzzle } | { fault: string }> {
  // The time and a random number give each request a `clientUid` of its own.
  const answer = await answerOf(get({ captchaType: CAPTCHA_TYPE, clientUid: `${Date.now()}-${Math.random()}` }))
  const puzzle = puzzleIn(answer)
  return puzzle ? { puzzle } : { fault: captchaErrorText(answer, '验证码加载失败，请重试') }
}

/** `x` is where the piece was dropped, on the reference width. */
export async function checkPuzzle(
  { token, secretKey }: Puzzle,
  x: number,
): Promise<{ captchaVerification: string } | { fault: string }> {
  // Built once, because the text that was checked has to appear unchanged in
  // `captchaVerification`.
  const pointJson = pointJsonOf(x, secretKey)
  const answer = await answerOf(check({ captchaType: CAPTCHA_TYPE, token, pointJson }))
  return hasPassed(answer)
    ? { captchaVerification: `${token}---${pointJson}` }
    : { fault: captchaErrorText(answer, '验证未通过，请重试') }
}
