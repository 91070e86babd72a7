/*
 * Fixes the edges of the invite helpers: an empty code leaves no field, and one or 33 characters
 * are refused.
 */
import { expect, test } from 'vitest'
import { buildInviteLink, inviteCodeOf } from './invite'

test('an invitation carries only what is given, and only a clean code', () => {
  expect(buildInviteLink('138 00', '')).toBe('/pages/public/invite?mobile=138%2000')
  expect([' AB ', 'A', 'A&B', 'A\tB', 'A'.repeat(33)].map(inviteCode => inviteCodeOf({ inviteCode }))).toEqual([
    'AB',
    '',
    '',
    '',
    '',
  ])
})
