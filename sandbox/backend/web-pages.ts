// The operator's small web pages, which the seeded links open in the web view.
import { defineArea } from './core/area'

const STYLE = `
  body { margin: 0; font: 15px/1.7 system-ui, sans-serif; color: #4b5672 }
  header { padding: 56px 24px 40px; background: linear-gradient(150deg, #1c3fc4, #5b93ff); color: #fff }
  h1 { margin: 0; font-size: 26px } main { padding: 16px 24px }
  a { display: block; margin-top: 24px; padding: 12px; border-radius: 12px; background: #2b5cf0; color: #fff;
      text-align: center; text-decoration: none }`

interface WebPage {
  title: string
  text: string
  link?: [label: string, href: string]
  /** A second step, which tells the app that it can go back. */
  isDeeper?: boolean
}

const PAGES: Record<string, WebPage> = {
  '/topic/green': { title: '低碳生活', text: '自带杯、少包装、旧物再用。每一笔绿色订单，我们都为你记下一份减碳量。' },
  '/topic/orchard': { title: '果园直发', text: '清晨采摘，当天发出。从枝头到餐桌，不超过四十八小时。' },
  '/member-day': { title: '会员日', text: '每月 18 日积分翻倍，自营好物会员再享九五折。' },
  '/live': { title: '直播间', text: '今晚八点开播，新品首发，限量好券整点发放。' },
  '/qq-group': { title: 'Voltara 算力交流群', text: '打开 QQ，搜索群号 100000086，即可申请加入。' },
  '/farm': { title: '阳光农场', text: '每天来浇一次水，果实成熟后包邮到家。', link: ['查看我的果树', 'farm-tree'] },
  '/farm-tree': { title: '我的果树', text: '红富士已经开花，再浇六次水就能结果。', isDeeper: true },
  [`/internal-ios/${'0123456789abcdef'.repeat(2)}/`]: {
    title: '安装 iOS 企业版',
    text: '安装后打开“设置 - 通用 - VPN 与设备管理”，信任企业证书即可使用。',
  },
}

const html = ({ title, text, link, isDeeper = false }: WebPage) => `<!doctype html>
  <html lang="zh-CN"><meta name="viewport" content="width=device-width"><title>${title}</title><style>${STYLE}</style>
  <header><h1>${title}</h1></header><main><p>${text}</p>${link ? `<a href="${link[1]}">${link[0]}</a>` : ''}</main>
  <script>addEventListener('pageshow', () => parent.postMessage({ canGoBack: ${isDeeper} }, '*'))</script>`

export default defineArea({
  files: Object.fromEntries(
    Object.entries(PAGES).map(([path, page]) => [
      `GET ${path.startsWith('/internal-ios') ? 'h5' : 'm'}.voltara.example${path}`,
      () => new Response(html(page), { headers: { 'content-type': 'text/html; charset=utf-8' } }),
    ]),
  ),
})
