import { expect, test } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { useUnreadNotices } from './use-unread-notices'

const backend = useStandIn()

test('the next member sees none of the notices of the one before, but their own', async () => {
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

test('notices that are answered after their member has left are not shown', async () => {
  await backend.signIn()
  await backend.fail('/system/notice/get-unread-list', { delayMs: 50 })
  const { unreadNotices, loadNoticePopup } = inPage(useUnreadNotices).result
  const loading = loadNoticePopup()
  await useUserStore().logout()
  await loading
  expect(unreadNotices.value).toEqual([])
})
