/*
 * Checks how configured entries are spread over the user centre and where an entry leads. The raw
 * records pass through normalizeMyPageEntries first, so entrySections gets them in the form it
 * gets on the page. entryDestination is tried on entries written out by hand.
 */
import { expect, test } from 'vitest'
import { normalizeMyPageEntries } from '@/biz/storefront/my-page-entries'
import { type Entry, entryDestination, entrySections } from './entries'

const PICTURE = 'https://img.voltara.example/entry.png'

/**
 * The own fields are spread last, so the empty imageUrl of PLAIN beats the shared picture and
 * keeps it out of the applications.
 */
const configured = normalizeMyPageEntries(
  [
    { entryCode: 'CUSTOMER_SERVICE', title: '找客服', sort: 50 },
    { entryCode: 'SYSTEM_SETTINGS', title: '设置', sort: 40, badgeText: '热' },
    { entryCode: 'SHIPPING_ADDRESS', title: '地址簿' },
    { entryCode: 'USER_PROFILE', title: '资料' },
    { entryCode: 'AIGC', title: 'AI创作' },
    { entryCode: 'PLAIN', title: '无图', imageUrl: '' },
    { entryCode: 'GAME', title: '游戏' },
  ].map(fields => ({ imageUrl: PICTURE, action: { type: 'INTERNAL', internalPath: '/pages/app/sign' }, ...fields })),
)

/**
 * Label and badge are joined without a space, so "系统公告NEW" is one entry with its badge.
 */
const texts = (entries: Entry[]) => entries.map(({ label, badgeText = '' }) => label + badgeText).join(' ')

test('the backend’s entries replace the built-in ones, and the others with a picture are applications', () => {
  // The configured sort of 50 moves customer service from the first place to the last, behind the
  // settings with 40. The "热" of the settings is gone, because that badge is decided by the
  // pending update alone.
  const { quickAction, applications, system } = entrySections(configured, { hasUnreadNotices: true })
  expect(quickAction.label).toBe('地址簿')
  expect(texts(applications)).toBe('游戏')
  expect(texts(system)).toBe('系统公告NEW 实名认证 商家入驻 设置 找客服')
})

test('under review only the mall is left', () => {
  // The built-in labels are back, since the configured entries lead to a path that is not allowed
  // under review and so replace nothing.
  const { quickAction, applications, system } = entrySections(configured, {
    isUnderReview: true,
    hasPendingUpdate: true,
  })
  expect(quickAction.label).toBe('收货地址')
  expect(applications).toEqual([])
  expect(texts(system)).toBe('商家入驻 系统设置NEW')
})

// biome-ignore format: a table
test.each<[Partial<Entry>, string, boolean]>([
  [{ path: '/pages/app/sign' }, '/pages/app/sign?navCapsule=game', true],
  [{ path: 'https://a.example/', loginRequired: false }, '/pages/public/webview?url=https%3A%2F%2Fa.example%2F&navCapsule=game', false],
  [{ path: 'module:cube' }, 'module:cube', false],
  [{ path: '/pages/public/setting', loginRequired: true }, '/pages/public/setting?navCapsule=game', false],
  [{ path: 'https://a.example/', loginRequired: false, bridgeEnabled: true, sceneCode: 'MY_PAGE' }, '/pages/public/webview?communication=1&entryCode=GAME&sceneCode=MY_PAGE&navCapsule=game', true],
])('the application %j opens %s; login needed: %s', (fields, target, needsLogin) => {
  // The fourth row needs no login although its entry asks for one, because it leads to the
  // settings. The last needs one although its entry says no, because the bridge is enabled.
  const entry = { entryCode: 'GAME', label: '游戏', path: '', ...fields }
  expect(entryDestination(entry, { gameCapsule: true })).toEqual({ target, needsLogin })
})
