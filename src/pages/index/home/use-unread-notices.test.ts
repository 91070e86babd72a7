import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUnreadNotices } from './use-unread-notices'

const backend = useStandIn()

test('the next member sees none of the notices of the one before, and is asked for their own', async () => {
  await backend.signIn()
  const { unreadNotices, loadNoticePopup } = inPage(useUnreadNotices).result
  await loadNoticePopup()
  expect(unreadNotices.value).not.toEqual([])

  await backend.signIn(10003)
  await backend.settled()
  expect(unreadNotices.value).toEqual([])
  await loadNoticePopup()
  expect(unreadNotices.value).not.toEqual([])
})
