import { createDecipheriv, randomBytes, randomUUID } from 'node:crypto'
import { type Call, defineArea, refuse } from '../core/area'
import { type World, worldState } from '../core/world'
import { drawPuzzle } from './puzzle'

const TOLERANCE = 5

interface Puzzle {
  gapX: number
  secretKey?: string
}

const captchas = worldState(() => ({
  open: new Map<string, Puzzle>(),
  /** The "token---pointJson" texts that have passed and not been used yet. */
  passed: new Set<string>(),
  isEncrypted: true,
}))

function answeredX(pointJson: string, secretKey: string | undefined) {
  try {
    if (!secretKey) return JSON.parse(pointJson).x
    const cipher = createDecipheriv('aes-128-ecb', secretKey, null)
    return JSON.parse(cipher.update(pointJson, 'base64', 'utf8') + cipher.final('utf8')).x
  } catch {
    return Number.NaN
  }
}

/** A passed captcha pays for one SMS. */
export function spendCaptcha(world: World, captchaVerification = '') {
  if (!captchas(world).passed.delete(captchaVerification)) refuse(1004003020, '安全验证已失效，请重新验证')
}

export default defineArea({
  operations: {
    'POST /system/captcha/get'({ world }) {
      const { open, isEncrypted } = captchas(world)
      const { gapX, ...pictures } = drawPuzzle()
      const token = randomUUID()
      const secretKey = isEncrypted ? randomBytes(8).toString('hex') : undefined
      open.set(token, { gapX, secretKey })
      return Response.json({ repCode: '0000', repData: { ...pictures, token, secretKey } })
    },

    // A puzzle has one try, right or wrong.
    'POST /system/captcha/check'({ world, body: { token, pointJson } }: Call<{ token: string; pointJson: string }>) {
      const { open, passed } = captchas(world)
      const puzzle = open.get(token)
      if (!puzzle) return Response.json({ repCode: '6110', repMsg: '验证码已失效，请重新获取' })
      open.delete(token)
      const fits = Math.abs(answeredX(pointJson, puzzle.secretKey) - puzzle.gapX) <= TOLERANCE
      if (fits) passed.add(`${token}---${pointJson}`)
      return fits
    },
  },

  controls: {
    /** Where the gap of the latest puzzle is, on the width of 310. */
    captchaGap: world => [...captchas(world).open.values()].at(-1)?.gapX,

    setCaptchaEncryption(world, { on }: { on: boolean }) {
      captchas(world).isEncrypted = on
    },
  },
})
