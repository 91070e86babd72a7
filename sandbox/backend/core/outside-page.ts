import { html } from 'hono/html'

/** A page of another site, such as Alipay's or WeChat's, to which a browser is sent. */
export async function outsidePage(title: string, content: ReturnType<typeof html>) {
  const page = await html`<!doctype html>
    <html lang="zh-CN">
    <meta name="viewport" content="width=device-width">
    <title>${title}</title>
    <style>
      body { display: grid; gap: 14px; max-width: 400px; margin: auto; padding: 56px 24px; background: #20232c; color: #fff; font: 16px/1.5 sans-serif; text-align: center }
      h1, p { margin: 0 }
      small { color: #aab0c0 }
      button, a { padding: 12px; border: 0; border-radius: 10px; background: #3a3f4d; color: inherit; font: inherit; text-decoration: none }
    </style>
    <small>${title}</small>
    ${content}`
  return new Response(String(page), {
    headers: { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store' },
  })
}
