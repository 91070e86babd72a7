import { describe, expect, it, vi } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import type { LoginHost } from '@/kit/host/login'
import { setStorage } from '@/kit/storage'
import { useCartStore } from '@/tamsel/stores/cart'
import { useUserStore } from '@/tamsel/stores/user'
import { useProvider } from '.'

const backend = useStandIn()

function phoneAnswers({ account = 'lin', login = 'login:ok', getUserInfo = 'getUserInfo:ok' } = {}) {
  vi.stubGlobal('VoltaraLogin', {
    login: (_request, answer) => answer({ errMsg: login, code: `${account}.1` }),
    getUserInfo: (_provider, answer) => answer({ errMsg: getUserInfo, userInfo: { identityToken: `${account}.1` } }),
  } satisfies LoginHost)
}

describe.each(['wechat', 'alipay', 'apple'] as const)('signing in through %s', name => {
  it("opens a session and loads the member's record and cart", async () => {
    phoneAnswers()
    expect(await useProvider(name).login()).toBe(true)
    await expect.poll(() => useUserStore().userInfo.id).toBe(10001)
    await expect.poll(() => useCartStore().list.length).toBeGreaterThan(0)
  })

  it('asks the backend nothing when the user cancels; only WeChat says so', async () => {
    phoneAnswers({ login: 'login:fail 用户取消授权' })
    expect(await useProvider(name).login()).toBe(false)
    expect(await backend.calls()).toEqual([])
    expect(backend.toast()).toBe(name === 'wechat' ? '用户取消授权' : undefined)
  })

  it('says so when the other app fails', async () => {
    phoneAnswers({ login: 'login:fail' })
    expect(await useProvider(name).login()).toBe(false)
    expect(backend.toast()).toBe(name === 'wechat' ? '微信授权失败' : '登录失败，请重试')
  })

  it('resolves false in a plain browser, and when the backend refuses the code', async () => {
    expect(await useProvider(name).login()).toBe(false)
    phoneAnswers({ account: '' })
    expect(await useProvider(name).login()).toBe(false)
    expect(useUserStore().isLogin).toBe(false)
  })
})

it('sends the share record along with a WeChat code', async () => {
  phoneAnswers({ account: 'new' })
  setStorage('shareLog', { shareId: 7 })
  await useProvider().login()
  expect(await backend.calls('/member/auth/wechat/login')).toMatchObject([
    { body: { platform: 'openPlatform', shareInfo: { shareId: 7 }, payload: '%7B%22code%22%3A%22new.1%22%7D' } },
  ])
  await expect.poll(() => useUserStore().userInfo.mobile).toBe('')
})

it('does not call an answer with an `error` a success', async () => {
  phoneAnswers()
  await backend.fail('/member/auth/wechat/login', { answer: { code: 0, msg: '', error: 1, data: null } })
  expect(await useProvider('wechat').login()).toBe(false)
  expect(backend.toast()).toBeUndefined()
})

it("stops when Apple withholds the user's information", async () => {
  phoneAnswers({ getUserInfo: 'getUserInfo:fail' })
  expect(await useProvider('apple').login()).toBe(false)
  expect(await backend.calls()).toEqual([])
  expect(backend.toast()).toBe('登录失败，请重试')
})

it("links a WeChat account, but not another member's", async () => {
  const wechat = useProvider('wechat')
  await backend.signIn(10003)
  phoneAnswers()
  expect([await wechat.bindNew(), await wechat.getOpenid()]).toEqual([false, ''])
  phoneAnswers({ account: 'new' })
  expect([await wechat.bindNew(), await wechat.getOpenid()]).toEqual([true, '32-new'])
})

it.each([
  ['signs nobody in over a member', 'login', undefined, 10003, false],
  ['links no account to the next member', 'bindNew', 10005, 10003, false],
  ['links the account of a member who has signed in anew', 'bindNew', 10005, 10005, true],
] as const)('a late answer of WeChat %s', async (_, ask, asker, present, isDone) => {
  if (asker) await backend.signIn(asker)
  vi.stubGlobal('VoltaraLogin', {
    async login(_request, answer) {
      useUserStore().logout()
      await backend.signIn(present)
      answer({ errMsg: 'login:ok', code: 'new.1' })
    },
  } satisfies Pick<LoginHost, 'login'>)
  expect([await useProvider('wechat')[ask](), useUserStore().memberId]).toEqual([isDone, present])
})

it('links the account of a member whose record has come while WeChat was open', async () => {
  const { accessToken } = await backend.openSession(10005)
  useUserStore().setToken(accessToken)
  vi.stubGlobal('VoltaraLogin', {
    async login(_request, answer) {
      await useUserStore().getInfo()
      answer({ errMsg: 'login:ok', code: 'new.1' })
    },
  } satisfies Pick<LoginHost, 'login'>)
  expect(await useProvider('wechat').bindNew()).toBe(true)
})

it('asks for the Alipay openid only when forced, and remembers it', async () => {
  const alipay = useProvider('alipay')
  await backend.signIn()
  expect(await alipay.getOpenid()).toBe('')
  expect(await alipay.getOpenid(true)).toBe('40-lin')
  expect(await alipay.unbind('40-lin')).toBe(true)
  expect([await alipay.getInfo(), await alipay.getOpenid()]).toEqual([undefined, '40-lin'])
})

it('does not call an answer without a token a success', async () => {
  phoneAnswers()
  await backend.fail('/member/auth/wechat/login', { answer: { code: 0, msg: '', error: 0, data: {} } })
  expect(await useProvider('wechat').login()).toBe(false)
  expect(backend.toast()).toBe('登录失败，请重试')
})
