/*
 * Checks how zones, showcases and tool cards are read from loosely formed server data: what is
 * dropped, what is repaired and in which order the rest comes. The inputs mix valid entries with
 * near misses, so each expected list proves the exclusions as well as the order.
 */
import { expect, test } from 'vitest'
import { parseDigitalHumanShowcase, pickDigitalHumanShowcase } from './showcase'
import { capabilityCreateUrl, normalizeCapability, toolCardsOf } from './tool-cards'
import { normalizeCreationZones, zoneThemeStyle } from './zones'

const CASE = { templateId: 't', prompt: '对谈', videoUrl: 'v.mp4', coverUrl: 'c.png' }

test('zones are those switched on, each once, by their sort', () => {
  const zone = (key: string, fields = {}) => ({ key, name: key, enabled: true, ...fields })
  // The second 'two' has the lowest sort but is still dropped, because repeats go before sorting.
  // 'text' fails since its `enabled` is a string. 'none' has no sort, counts as 0 and so leads.
  const zones = normalizeCreationZones([
    zone('two', { sort: 2, capabilityCount: -3 }),
    zone('two', { sort: -1 }),
    zone('text', { enabled: 'true' }),
    zone('blank', { name: ' ' }),
    null,
    zone('none', { capabilityCount: 'x' }),
    zone('one', { sort: '1', capabilityCount: '4' }),
  ])
  expect(zones.map(({ key, count }) => `${key} ${count}`)).toEqual(['none 0', 'one 4', 'two 0'])
  expect(() => normalizeCreationZones({})).toThrow('专区列表返回异常')
  // A three-digit colour is not accepted, so the default stands.
  expect(zoneThemeStyle({ themeColor: '#abc' })['--zone-accent']).toBe('#4774ee')
})

test('cases keep the title of their place in the source, and take turns left and right', () => {
  // The second entry has a blank prompt and the last is switched off. Titles keep the source
  // numbers 1, 3 and 4, but sides go by place among those kept: case 3 is second and so right,
  // case 4 third and so left. Case 1 names its own side.
  const showcaseItems = [
    { ...CASE, layout: 'video-right' },
    { ...CASE, prompt: ' ' },
    CASE,
    CASE,
    { ...CASE, enabled: false },
  ]
  // JSON text inside JSON text, with "true" as a string: both must be understood here, unlike
  // `enabled` on a zone.
  const inputConfig = JSON.stringify({ showcase: '{"enabled":"true"}', showcaseItems })
  const { cases, posterUrl } = parseDigitalHumanShowcase({ inputConfig })
  expect(cases.map(({ title, layout }) => `${title} ${layout}`)).toEqual([
    '案例 1 right',
    '案例 3 right',
    '案例 4 left',
  ])
  expect(posterUrl).toBe('c.png')
})

test('a showcase without a cover gives no card, unless the built-in one is asked for', () => {
  const bare = [{ inputConfig: { showcase: { enabled: true } } }]
  expect(pickDigitalHumanShowcase(bare)).toBeNull()
  expect(pickDigitalHumanShowcase(bare, { localFallback: true })?.showcase.home.title).toBe('数字人专栏')
})

test('usable tools come first, and one with a broken configuration is listed as unusable', () => {
  // The usable tool has the highest sort and still comes first. The nameless one is left out, and
  // the `&` in the code must arrive escaped in the address.
  const cards = toolCardsOf([
    { code: 'broken', name: '坏', inputConfig: '{' },
    { code: 'nameless' },
    { code: 'a&b', name: '好', sort: 9, inputConfig: { clickable: true } },
  ])
  expect(cards.map(capabilityCreateUrl)).toEqual([
    '/pages/ai-create/index?feature=a%26b&capabilityCode=a%26b',
    '/pages/ai-create/index?feature=broken&capabilityCode=broken',
  ])
})

test('only the dialogue tool opens its sample', () => {
  const card = (code: string) => normalizeCapability({ code, inputConfig: { showcaseItems: [CASE] } })
  expect(card('other')).toMatchObject({ sampleCover: 'c.png', sampleRoute: '' })
  expect(card('digital-human-dialogue').sampleRoute).toContain('feature=digitalHumanVideo')
})
