// The outside pay pages, for a browser. The simulated phone shows a sheet of its own instead.
import { html } from 'hono/html'
import { type Call, defineArea } from '../core/area'
import { outsidePage } from '../core/outside-page'
import { PAY_HOST } from './hand-over'
import { PAY_STATUS, payOrderNamed } from './ledger'
import { payAsPayer } from './order'

const ADDRESS = `${PAY_HOST}/:provider`

/** Paying adds no step to the browser's history, so that one step back is the app. */
const PAY_BUTTON = html`<button onclick="fetch('', { method: 'POST' }).then(() => location.reload())">确认付款</button>`

const tradeOf = ({ world, query }: Call) => payOrderNamed(world, query.out_trade_no, () => false)

function payPage(call: Call) {
  const { status, subject, payment } = tradeOf(call)
  const end = html`<p role="status">${status === PAY_STATUS.PAID ? '付款成功' : '交易已关闭'}</p>`
  return outsidePage(
    call.params.provider === 'alipay' ? '模拟支付宝' : '模拟微信支付',
    html`<h1>¥${((payment?.channelPrice ?? 0) / 100).toFixed(2)}</h1>
      <p>${subject}</p>
      ${status === PAY_STATUS.WAITING ? PAY_BUTTON : end}
      <button onclick="history.back()">返回 Voltara</button>`,
  )
}

export default defineArea({
  files: {
    [`GET ${ADDRESS}`]: payPage,
    [`POST ${ADDRESS}`]: (call: Call) => payAsPayer(call.world, tradeOf(call)),
  },
})
