/*
 * Runs `useGrowingPage` on a page with a faked scroller, whose height follows the rows drawn, as
 * no real layout is measured here.
 */
import { expect, test } from 'vitest'
import { ref } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useGrowingPage } from './use-growing-page'

const ROW_HEIGHT = 100

test('the rows fill a window that is too tall to be scrolled, and no more', async () => {
  const list = ref<number[]>()
  const { result: drawn, page } = inPage(() => useGrowingPage(() => list.value))
  const clientHeight = 5000
  page.scroller = Object.defineProperties(document.createElement('div'), {
    clientHeight: { value: clientHeight },
    scrollHeight: { get: () => Math.max(clientHeight, drawn.value.length * ROW_HEIGHT) },
  })
  list.value = [...Array(200).keys()]
  expect(drawn.value).toHaveLength(20)
  // At 20 and 40 rows nothing lies ahead, at 60 it is 6000 - 5000 = 1000 px, still under 2000; 80
  // rows give 3000 and end the growth.
  await expect.poll(() => drawn.value.length).toBe(80)
  // Leaves time for a step too many to show itself.
  await new Promise(resolve => setTimeout(resolve, 300))
  expect(drawn.value).toHaveLength(80)
})
