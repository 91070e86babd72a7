/*
 * Checks share links in both directions: building the spm value and the page description around
 * it, then following an incoming one. The simulated phone sets the platform, and the user store
 * supplies the sharer. Incoming links are judged by what they leave behind: the remembered sharer
 * in storage and the calls to the router.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { getStorage, setStorage } from '@/kit/storage'
import { go } from '@/tamsel/router'
import { useAppStore } from '@/tamsel/stores/app'
import { useUserStore } from '@/tamsel/stores/user'
import { getShareInfo } from './share'
import { buildSpm, decryptSpm } from './spm'

// The spy keeps the router's real code and records its calls; the second block silences go itself.
vi.mock('@/tamsel/router', { spy: true })

const standIn = useStandIn()
const phone = useSimulatedPhone()

describe('a link to share', () => {
  test('names the member once the record is there, and nobody before', async () => {
    expect(buildSpm()).toBe('spm=0.1.0.4.1')
    await standIn.signIn()
    // Signed in is not enough: until getInfo has loaded the record there is no id to name.
    expect(buildSpm()).toBe('spm=0.1.0.4.1')
    await useUserStore().getInfo()
    expect(buildSpm({ page: '2', query: 345, from: 'link' })).toBe('spm=10001.2.345.4.3')
    // A given shareId makes the link name nobody, not member 12.
    expect(buildSpm({ shareId: 12 })).toBe('spm=0.1.0.4.1')
  })

  // Platforms are numbered from 1 by their place in the list. Alipay's is not in it, and -1 + 1
  // gives 0.
  test.each([
    ['H5', 1],
    ['WechatMiniProgram', 3],
    ['alipayMiniProgram', 0],
  ])('names %s as platform %i', (platform, number) => {
    phone.set('platform', platform)
    expect(buildSpm()).toBe(`spm=0.1.0.${number}.1`)
  })

  test('has a picture that other apps can load, and the settings for what the page leaves out', () => {
    expect(getShareInfo({ image: '/goods/a.webp', params: { page: '5', query: 7 } })).toMatchObject({
      title: 'Voltara',
      desc: '便捷的生活服务与品质商城',
      image: 'https://img.voltara.example/goods/a.webp',
      link: 'https://h5.voltara.example?spm=0.5.7.4.1',
      forward: { path: 'pages/index/index?spm=0.5.7.4.1' },
      poster: { type: 'user' },
    })
  })

  test('has no forward path while forwarding is switched off', () => {
    useAppStore().platform.share.methods = ['link']
    expect(getShareInfo().forward).toEqual({})
  })
})

describe('an incoming link', () => {
  // Without void the hook would return the mock, and Vitest calls a function returned from
  // beforeEach as its clean-up.
  beforeEach(() => void vi.mocked(go).mockReset().mockReturnValue())

  // The numbers are places counted from 1, so platform 7, way 0 and missing parts all read as
  // undefined. Code 1 is the home page and 9 is unknown: neither opens anything, but a sharer is
  // still remembered.
  test.each([
    ['12.2.345.4.1', '12', '/pages/goods/index', 'App', 'forward'],
    ['12.3.345.1.2', '12', '/pages/goods/groupon', 'H5', 'poster'],
    ['12.4.345.3.3', '12', '/pages/goods/seckill', 'WechatMiniProgram', 'link'],
    ['0.5.345.7.0', 'earlier', '/pages/activity/groupon/detail', undefined, undefined],
    ['12.6.345', '12', '/pages/goods/point', undefined, undefined],
    ['0.1.0.4.2', 'earlier', undefined, 'App', 'poster'],
    ['12.9.345.4.1', '12', undefined, 'App', 'forward'],
    ['', 'earlier', undefined, undefined, undefined],
  ])('%j keeps the sharer %s and opens %s', (spm, sharer, page, platform, from) => {
    // With a value already there, a link that names nobody shows that it leaves the earlier sharer
    // alone.
    setStorage('shareId', 'earlier')
    expect(decryptSpm(spm)).toMatchObject({ platform, from })
    expect(getStorage('shareId')).toBe(sharer)
    expect(vi.mocked(go).mock.calls).toEqual(page ? [[page, { id: '345' }]] : [])
  })
})
