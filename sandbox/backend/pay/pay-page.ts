// The outside pay page, for a plain browser. The simulated phone shows a sheet of its own instead.
import { html } from 'hono/html'
import { type Call, defineArea } from '../core/area'
import { PAY_STATUS, payOrderNamed } from './ledger'
import { payAsPayer } from './order'

const ADDRESS = 'pay.voltara.example/alipay'

const tradeOf = ({ world, query }: Call) => payOrderNamed(world, query.out_trade_no, () => false)

async function payPage(call: Call) {
  const { status, subject, payment } = tradeOf(call)
  const end = status === PAY_STATUS.PAID ? '付款成功，请返回 Voltara' : '交易已关闭'
  const page = await html`<!doctype html>
    <meta name="viewport" content="width=device-width">
    <title>模拟支付宝</title>
    <form method="post" style="font: 18px/2 sans-serif; text-align: center">
      <h1>¥${((payment?.channelPrice ?? 0) / 100).toFixed(2)}</h1>
      <p>${subject}</p>
      ${status === PAY_STATUS.WAITING ? html`<button style="font: inherit">确认付款</button>` : end}
    </form>`
  return new Response(String(page), { headers: { 'content-type': 'text/html; charset=utf-8' } })
}

export default defineArea({
  files: {
    [`GET ${ADDRESS}`]: payPage,

    [`POST ${ADDRESS}`]: (call: Call) => {
      payAsPayer(call.world, tradeOf(call))
      return payPage(call)
    },
  },
})
