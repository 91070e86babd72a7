/*
 * Mounts the area picker and turns its wheels by tapping names, to check where the lower wheels
 * land after an upper one changes. Each case starts from a newly mounted picker and compares the
 * full selection.
 */
import { expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { PAGE } from '@/kit/pages/page'
import AreaPicker from './area-picker.vue'

const backend = useStandIn()

async function openPicker() {
  const { page } = inPage(() => {})
  const root = document.createElement('div')
  createApp(AreaPicker, { show: true }).provide(PAGE, page).mount(root)
  await backend.settled()
  return {
    async tap(...names: string[]) {
      for (const name of names) {
        // Collected anew for each name, because a tap can change the options on offer. A name that
        // is not found is passed over silently, so the final selection has to reveal it.
        const offered = [...root.querySelectorAll<HTMLElement>('[role=option], button')]
        offered.find(({ textContent }) => textContent?.trim() === name)?.click()
        await nextTick()
      }
    },
    chosen: () => [...root.querySelectorAll('[aria-selected=true]')].map(({ textContent }) => textContent),
  }
}

test.each([
  ['another city takes the district to its top', ['唐山市'], ['河北省', '唐山市', '路南区']],
  ['another province takes both wheels to their top', ['浙江省'], ['浙江省', '杭州市', '上城区']],
  ['after "取消" the district turns alone', ['唐山市', '取消', '路北区'], ['河北省', '唐山市', '路北区']],
])('%s', async (_rule, names, chosen) => {
  const picker = await openPicker()
  await picker.tap('河北省', ...names)
  expect(picker.chosen()).toEqual(chosen)
})
