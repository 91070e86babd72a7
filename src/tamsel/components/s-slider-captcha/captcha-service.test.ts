/*
 * Runs the captcha calls against a scripted backend. The tables feed `fetchPuzzle` and
 * `checkPuzzle` the different wordings of an answer and compare the outcome. The later tests
 * follow a solved puzzle through to the SMS request, and show what happens when two callers ask
 * for a captcha at once.
 */
import { expect, it } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { SMS_SCENE, sendSmsCodeV2 } from '@/tamsel/api/member/auth'
import { requestSliderCaptcha, settleSliderCaptcha } from '@/tamsel/composables/slider-captcha'
import { succeeds } from '@/tamsel/request'
import { checkPuzzle, fetchPuzzle } from './captcha-service'

const backend = useStandIn()

/**
 * One picture is bare Base64 and the other already a data URL, so `puzzle` shows that the prefix
 * is added only where it is missing.
 */
const SENT = { originalImageBase64: 'AAAA', jigsawImageBase64: 'data:image/webp;base64,BBBB', token: 't' }
const puzzle = { picture: 'data:image/png;base64,AAAA', piece: SENT.jigsawImageBase64, token: 't', secretKey: '' }
const NOT_LOADED = { fault: '验证码加载失败，请重试' }
const PASSED = { captchaVerification: 't---{"x":120,"y":5}' }

// The first three rows carry the same puzzle in three places. With code 500 the puzzle in `data`
// is not taken, and the blank message gives way to the fallback text.
it.each([
  [{ repCode: '0000', repData: SENT }, { puzzle }],
  [{ code: 0, data: { repData: SENT } }, { puzzle }],
  [{ code: 0, data: SENT }, { puzzle }],
  [{ code: 500, msg: ' ', data: SENT }, NOT_LOADED],
  [{ code: 0, data: { ...SENT, token: '' } }, NOT_LOADED],
  [{ code: 0, data: { ...SENT, secretKey: 'short' } }, NOT_LOADED],
  [{ code: 0, msg: '', data: { repCode: '6201', repMsg: '请求过于频繁' } }, { fault: '请求过于频繁' }],
])('the puzzle answer %j gives %j', async (answer, outcome) => {
  await backend.fail('/system/captcha/get', { answer })
  expect(await fetchPuzzle()).toEqual(outcome)
})

// With code 0, both `true` and `null` count as passed, but `false` or a differing `repCode` does
// not.
it.each([
  [{ code: 0, data: true }, PASSED],
  [{ code: 0, data: null }, PASSED],
  [{ repCode: '0000' }, PASSED],
  [{ code: 0, data: { repCode: '0000' } }, PASSED],
  [{ code: 0, data: false }, { fault: '验证未通过，请重试' }],
  [{ code: 0, data: { repCode: '6111' } }, { fault: '验证未通过，请重试' }],
  [{ repCode: '6111', repMsg: '验证失败' }, { fault: '验证失败' }],
])('the check answer %j gives %j', async (answer, outcome) => {
  await backend.fail('/system/captcha/check', { answer })
  expect(await checkPuzzle(puzzle, 120)).toEqual(outcome)
})

it('a check that got no answer has not passed', async () => {
  // No answer is scripted, so the check itself fails and the fallback text is expected.
  await backend.fail('/system/captcha/check')
  expect(await checkPuzzle(puzzle, 120)).toEqual({ fault: '验证未通过，请重试' })
})

it.each([true, false])('a solved puzzle pays for one SMS (encrypted: %s)', async on => {
  await backend.control('setCaptchaEncryption', { on })
  const loaded = await fetchPuzzle()
  if ('fault' in loaded) throw new Error(loaded.fault)
  // The piece is dropped 5 beside the gap, and the check is still expected to pass.
  const checked = await checkPuzzle(loaded.puzzle, (await backend.control<number>('captchaGap')) + 5)
  if ('fault' in checked) throw new Error(checked.fault)

  // Base64 has no quotation marks, so finding `"x"` tells plain JSON from an encrypted point.
  expect(checked.captchaVerification.includes('"x"')).toBe(!on)
  // The same verification is sent twice: the first SMS uses it up and the second is refused.
  const send = () => succeeds(sendSmsCodeV2('13800138000', SMS_SCENE.LOGIN, checked.captchaVerification))
  expect([await send(), await send()]).toEqual([true, false])
})

it('a second requester gets the empty text at once, and the first its answer', async () => {
  // Not awaited here, because it stays pending until `settleSliderCaptcha` is called below.
  const first = requestSliderCaptcha()
  expect(await requestSliderCaptcha()).toBe('')
  settleSliderCaptcha('t---p')
  expect(await first).toBe('t---p')
})
