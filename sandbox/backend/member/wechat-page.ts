// WeChat's page of consent, for its own browser. It sends the user back with a code like those of the simulated phone.
import { randomUUID } from 'node:crypto'
import { html } from 'hono/html'
import { type Call, defineArea, refuse } from '../core/area'
import { outsidePage } from '../core/outside-page'

const ADDRESS = 'wechat.voltara.example/authorize'

function wayBack({ world, query: { redirectUri = '', state = '' } }: Call, account: string) {
  const address = new URL(/^https?:\/\//.test(redirectUri) ? redirectUri : refuse(400, '请求参数不正确'))
  address.searchParams.set('code', `${account}.${world.now()}`)
  address.searchParams.set('state', state)
  return address.href
}

export default defineArea({
  operations: {
    'GET /member/auth/social-auth-redirect': ({ query: { redirectUri = '' } }) =>
      `https://${ADDRESS}?${new URLSearchParams({ redirectUri, state: randomUUID() })}`,
  },

  files: {
    [`GET ${ADDRESS}`]: (call: Call) =>
      outsidePage(
        '模拟微信',
        html`<h1>Voltara 申请使用你的账号</h1>
          <a href="${wayBack(call, 'lin')}">以 林知夏 继续</a>
          <a href="${wayBack(call, 'new')}">以新账号继续</a>`,
      ),
  },
})
