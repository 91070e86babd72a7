/*
 * Checks how the platform is recognised and which kind each name belongs to.
 */
import { expect, test } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { platformKind, platformName } from './name'

const phone = useSimulatedPhone()

test('the simulated phone plays the App until it is told otherwise', () => expect(platformName()).toBe('App'))

test.each([
  ['App', 'app'],
  ['H5', 'h5'],
  ['WechatOfficialAccount', 'h5'],
  ['WechatMiniProgram', 'mini'],
  ['alipayMiniProgram', 'mini'],
])('%s is told by its host or its user agent, and is of the kind %s', (name, kind) => {
  phone.set('platform', name)
  expect([platformName(), platformKind()]).toEqual([name, kind])
})

test('a host that brings only its Android bridge is the App all the same', () => {
  // With the runtime gone, platformName finds the bridge object before it looks at the user agent,
  // which would otherwise make this a browser.
  phone.set('missing', ['VoltaraRuntime'])
  expect(platformName()).toBe('App')
})
