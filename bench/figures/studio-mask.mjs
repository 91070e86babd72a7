import { medians } from '../measures.mjs'

const PAINTED_POINTS = 2000
const TIMED_POINTS = 20

/** Runs in the page, while the mouse is held down. Reading a pixel back makes the canvas really draw. */
function paintOn(canvas, [painted, timed]) {
  const { left, top } = canvas.getBoundingClientRect()
  const flush = () => canvas.getContext('2d').getImageData(0, 0, 1, 1)
  function moveTo(step) {
    const at = { clientX: left + 170 + 150 * Math.sin(step / 9), clientY: top + 170 + 150 * Math.cos(step / 14) }
    canvas.dispatchEvent(new PointerEvent('pointermove', { ...at, isPrimary: true }))
  }
  for (let step = 0; step < painted; step++) moveTo(step)
  flush()
  const start = performance.now()
  for (let step = painted; step < painted + timed; step++) {
    moveTo(step)
    flush()
  }
  return { point: (performance.now() - start) / timed }
}

async function paintMask({ page, open }) {
  await open('/pages/ai-create/index?feature=aiWatermarkRemove', '开始涂抹')
  const button = name => page.getByRole('button', { name }).first()
  await button(/选择图片/).click()
  await button('从素材库选择').click()
  await page.getByRole('dialog', { name: '选择图片素材' }).getByRole('button', { name: /^选择/ }).first().click()
  await button('确认使用').click()
  await page.getByText('开始涂抹').click()
  const canvas = page.getByRole('img', { name: '涂抹画布' })
  await canvas.hover()
  await page.mouse.down()
  return canvas.evaluate(paintOn, [PAINTED_POINTS, TIMED_POINTS])
}

export default async function studioMask({ visit }) {
  const { point } = await medians(() => visit({ signedIn: true }, paintMask))
  return { 'one more mask point after 2,000': { measured: `${point.toFixed(1)} ms`, aim: '16 ms' } }
}
