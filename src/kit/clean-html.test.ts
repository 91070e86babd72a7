import { expect, test } from 'vitest'
import { cleanHtml } from './clean-html'

function cleaned(html: string) {
  const holder = document.createElement('div')
  holder.append(cleanHtml(html))
  return holder.innerHTML
}

test.each([
  ['<p onclick="steal()">好</p><script>steal()</script>', '<p>好</p>'],
  ['<p style="position:fixed" id="app" class="v-mask" data-x="1" aria-hidden="true">好</p>', '<p>好</p>'],
  ['<style>p{display:none}</style><base href="https://evil.example"><p>好</p>', '<p>好</p>'],
  ['<form action="https://evil.example"><input name="password"><button>登录</button></form>', '登录'],
  ['<iframe srcdoc="<script>steal()</script>"></iframe><object data="x"></object>', ''],
  ['<svg><a href="https://evil.example"><animate onbegin="steal()"/></a></svg>', ''],
  ['<a href=" jav&#x09;ascript:steal()">好</a>', '<a>好</a>'],
  ['<a href="data:text/html,x">好</a><a href="tel:110">好</a><a href="/pages/pay/index">好</a>', '<a>好</a>'.repeat(3)],
  ['<img src="x" onerror="steal()"><img src="file:///etc/passwd"><img src="data:text/html,x">', ''],
])('disarms %s', (html, safe) => expect(cleaned(html)).toBe(safe))

test.each([
  '<h2>标题</h2><ul><li><b>一</b><br>二</li></ul>',
  '<table><tbody><tr><td colspan="2">格</td></tr></tbody></table>',
  '<a href="https://a.example/x?y=1">链接</a>',
])('keeps %s', html => expect(cleaned(html)).toBe(html))

test.each([
  ['https://img.voltara.example/a.webp', `${location.origin}/__hosts/img.voltara.example/a.webp`],
  ['//cdn.example/a.png', 'https://cdn.example/a.png'],
  ['data:image/png;base64,AAAA', 'data:image/png;base64,AAAA'],
])('draws the picture %s', (address, src) => {
  const picture = cleanHtml(`<img src="${address}" srcset="https://evil.example/a.png 2x">`).querySelector('img')
  expect([picture?.src, picture?.srcset]).toEqual([src, ''])
})
