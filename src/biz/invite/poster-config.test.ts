import { expect, test } from 'vitest'
import { inviteUrlOrEmpty, normalizePosterConfig } from './poster-config'

const LINK = 'https://h5.voltara.example/pages/public/invite?inviteCode=V1'

test.each([
  [` ${LINK} `, LINK],
  [`${LINK}&next=x`, ''],
  [LINK.replace('V1', ''), ''],
  [LINK.replace('https', 'http'), ''],
  [LINK.replace('.example', '.example.evil.test'), ''],
])('the invite link %j reads %j', (given, taken) => expect(inviteUrlOrEmpty(given)).toBe(taken))

test('posters come once and by https only; the link may come from an entry that is skipped', () => {
  const data = [
    { posterId: 7, posterUrl: 'https://a.test/1.png', posterThumb: 'ftp://a', inviteUrl: `${LINK}&x=1` },
    { posterUrl: 'http://a.test/2.png', inviteUrl: LINK },
    { posterId: 8, posterUrl: 'https://a.test/1.png' },
    null as never,
  ]
  expect(normalizePosterConfig({ code: 0, msg: '', data })).toEqual({
    posterUrl: 'https://a.test/1.png',
    posterUrls: ['https://a.test/1.png'],
    posters: [{ posterId: '7', posterName: '', posterThumb: '', posterUrl: 'https://a.test/1.png' }],
    inviteUrl: LINK,
  })
  expect(normalizePosterConfig({ code: 1, msg: '', data }).posters).toEqual([])
})
