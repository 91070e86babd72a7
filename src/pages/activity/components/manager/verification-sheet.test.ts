import { expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { PAGE } from '@/kit/pages/page'
import { useModalStore } from '@/tamsel/stores/modal'
import VerificationSheet from './verification-sheet.vue'

const backend = useStandIn()

async function sheetOnPage() {
  await backend.signIn()
  const { page, cover } = inPage(() => {})
  const root = document.createElement('div')
  // The sheet runs as an app of its own, so the page has to be provided by hand for a cover of
  // that page to reach it.
  const app = createApp(VerificationSheet).provide(PAGE, page)
  const { open } = app.mount(root) as InstanceType<typeof VerificationSheet>
  const endings = {
    'the close mark': () => root.querySelector<HTMLElement>('[aria-label=关闭核验结果]')?.click(),
    'another page': cover,
    "its page's end": () => app.unmount(),
  }
  return { root, open, endings }
}

test.each(['the close mark', 'another page', "its page's end"] as const)('feed ads may return after %s', async way => {
  const { open, endings } = await sheetOnPage()
  open({ userId: 20083 })
  await backend.settled()
  expect(useModalStore().managerVerification).toBe(true)
  endings[way]()
  await nextTick()
  expect(useModalStore().managerVerification).toBe(false)
})

test('a late verification of one manager does not vouch for the next', async () => {
  const { root, open } = await sheetOnPage()
  await backend.fail('/member/user-profile/store-manager/search', { delayMs: 50 })
  open({ userId: 20083 })
  // Nothing is awaited between the two calls, so the check of 20083 is still pending when 20089
  // takes its place.
  open({ userId: 20089 })
  await backend.settled()
  expect(root.textContent).toContain('该店长已下线或身份已失效')
})
