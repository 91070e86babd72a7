/*
 * Checks that a login made while the user centre is open brings up the notice badge by itself.
 */
import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { useUserCentre } from './use-user-centre'

const backend = useStandIn()

test('a guest who signs in on the page learns of the unread notices', async () => {
  const { sections, refresh } = useUserCentre()
  const noticeBadge = () => sections.value.system.find(({ entryCode }) => entryCode === 'ANNOUNCEMENT')?.badgeText
  await refresh()
  expect(noticeBadge()).toBe('')

  // refresh is not called again, so the badge can come just from the member change. Polling gives
  // that load time to finish.
  await backend.signIn()
  await expect.poll(noticeBadge, { timeout: 4000 }).toBe('NEW')
})
