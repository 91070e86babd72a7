// A page that reads itself again on a return does all of it in the background, however many steps that takes.
import { expect, onTestFinished, test } from 'vitest'
import { watch } from 'vue'
import { loadPages } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { messages } from '@/kit/messages/state'
import { closeAuthModal, useModalStore } from '@/tamsel/stores/modal'

const backend = useStandIn()

const PAGES = [
  '/pages/order/detail?id=20008',
  '/pages/commission/goods',
  '/pages/commission/commission-ranking',
  '/pages/activity/manager-center',
  '/pages/activity/compute-transfer',
  '/pages/ai-works/index',
  '/pages/ai/index',
]
const MEMBERS_ONLY = ['/pages/activity/my-collector', '/pages/activity/operations-bureau']
/**
 * Loading goes by path alone, so the query is cut off here: '/pages/order/detail?id=20008' is
 * loaded as '/pages/order/detail', while the tests open the full URL.
 */
const open = await loadPages(backend, ...PAGES.map(url => url.split('?')[0] ?? ''), ...MEMBERS_ONLY)

test.each(PAGES)('%s locks nobody out and asks nobody to sign in when it is shown again', async url => {
  await backend.signIn()
  const { cover, uncover } = await open(url)
  // Counts the rises of the loading count and not its falls. The sync flush matters: a mask that
  // came and went within one tick would leave a batched watcher with nothing to see.
  let masks = 0
  onTestFinished(
    watch(
      () => messages.loading.count,
      (count, former) => count > former && masks++,
      { flush: 'sync' },
    ),
  )
  cover()
  uncover()
  await backend.settled()
  expect(masks).toBe(0)

  // The second return runs with expired tokens, so the reads in the background fail to
  // authenticate and still must not open the sign-in popup.
  cover()
  await backend.expireTokens(true)
  uncover()
  await backend.settled()
  expect(useModalStore().auth).toBe('')
})

test.each(MEMBERS_ONLY)('%s asks a visitor to sign in, but not again at every return', async url => {
  const { cover, uncover } = await open(url)
  expect(useModalStore().auth).toBe('smsLogin')
  // Closed by hand first, so that an empty value after the return shows that nothing opened it
  // again.
  closeAuthModal()
  cover()
  uncover()
  expect(useModalStore().auth).toBe('')
})
