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
  const draft = { image: 'https://img.voltara.example/ai/results/sunset.webp' }
  await page.addInitScript(json => localStorage.setItem('voltara:aiCreateRegenerateDraft', json), JSON.stringify(draft))
  await open('/pages/ai-create/index?feature=aiWatermarkRemove&refill=1', '开始涂抹')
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
