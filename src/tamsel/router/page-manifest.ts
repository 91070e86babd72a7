/*
 * Holds the app's page table, which pairs each path with what the router must know of the page and
 * how its window differs from the app's. The style constants are spread into the entries, where a
 * property written later replaces an earlier one of the same name. Entries that name a constant
 * without spreading it share that one object, so a change made to one page's style at run time
 * would show on the others. The constants come first because the table reads them while the module
 * loads.
 */
import type { PageWindowStyle } from '@/kit/pages'

/**
 * `openRoute` reads `auth` before it moves, and an entry without it opens with no login, just as
 * with `auth: false`. Only `go` and what is built on it ask: `openPage` and `replacePage` move at
 * once, so a page reached through them must deal with a logged-out visitor itself.
 */
export interface RouteMeta {
  /** The router opens the login prompt instead of this page for a logged-out user. */
  auth?: boolean
  /**
   * Not a key: '订单详情' names both the shop's order page and the privilege order page, so only the
   * path tells them apart. It may be missing here and stand in `style` instead, as for
   * '/pages/goods/comment/add', whose meta holds `auth` alone.
   */
  title?: string
  /** Nothing in the app reads this, nor `group`. */
  sync?: boolean
  group?: string
}

/**
 * All three fields may be missing: '/pages/notice/index' has only a meta,
 * '/pages/recharge/history' only a style. The path is the key of the row, with a leading "/" and
 * without a query, since `go` cuts the query off and looks up the rest exactly as written.
 */
interface PageDeclaration {
  /**
   * Without a meta there is no `auth` either, so a page that needs a login has to say so here. The
   * login page has none and must not ask for one: `go` would then show the prompt in its place.
   */
  meta?: RouteMeta
  /** What differs from the app's window; the window's title is the meta's unless it is given here. */
  style?: Partial<PageWindowStyle>
  /**
   * Another address of the same page. The home page alone has one, "/", and `PAGE_ALIASES` holds
   * the same pair, so the two have to change together. The login page's alias stands only there.
   */
  aliasPath?: string
}

/**
 * Marks the four pages that `TAB_PAGES` lists. The two must agree, because `go` picks `switchTab`
 * by that list and not by this flag: a page flagged only here would be opened with `navigateTo`,
 * and its query would not reach `setParamsForTabbar`.
 */
const TAB = { isTabBar: true }
/**
 * No other constant here carries this key, so it may stand anywhere in an entry without replacing
 * anything.
 */
const PULL_DOWN = { enablePullDownRefresh: true }
/**
 * `adjustResize` is Android's word for a window that shrinks to make room for the keyboard. `as
 * const` keeps the value a literal type; widened to `string`, it would not fit a style that lists
 * the modes it accepts.
 */
const KEYBOARD = { softinputMode: 'adjustResize' } as const
/**
 * The two fields belong together: an entry that wrote a light `backgroundColor` after this would
 * still be `isDark`. Not everything under /pages/activity takes it; the groupon, seckill and
 * points pages there do without.
 */
const NIGHT = { backgroundColor: '#11164B', isDark: true }
/**
 * An empty heading is a given value, not a missing one, and it replaces a heading that stands
 * before it in the entry. An entry that wants its own leaves this out or writes it afterwards.
 * `title` is a separate field and stays: the login page is titled '登录' and has an empty heading.
 */
const BARE = { heading: '' }
/**
 * Sets the backdrop alone and leaves the bar's colour open: the home page adds `WHITE`, the page
 * '/pages/ai/index' writes '#D3E2FF', and the sign-in calendar's '/pages/app/sign' gives none.
 */
const SKY = { backdrop: 'sky' } as const
/**
 * Has the same key as `SKY`, so of the two in one entry the later would win. The groupon and
 * seckill lists put a bar colour of their own beside it, '#4f3fd0' and '#c23a28'.
 */
const BAND = { backdrop: 'band' } as const
/**
 * Shared by the two withdrawal pages and the points page. It copies `BAND` while the module loads
 * and so must stay below it: a `const` read before its line throws a ReferenceError. The literal
 * type of 'band' survives the spread, so it needs no `as const` of its own.
 */
const DEEP_BAND = { ...BAND, barColor: '#1c3199' }
/**
 * Carries `barColor`, as `PALE`, `STUDIO` and `DEEP_BAND` do, so only the last of them in an entry
 * counts. The page's background is another field: the home page has '#F4F7FC' there under a white
 * bar.
 */
const WHITE = { barColor: '#ffffff' }
/**
 * Close to `STUDIO` but not equal, '#f6f8fc' against '#F4F7FC': merging them would shift the bar
 * of the category tab and the order list.
 */
const PALE = { barColor: '#f6f8fc' }
/**
 * No mark of a studio page: the recharge coupon picker takes it too, while '/pages/ai/index' and
 * '/pages/ai-create/index' have other bars. What belongs to the studio is decided by `AIGC_PAGES`.
 * The home and user tabs write the same colour out as their background, so a change here does not
 * reach them.
 */
const STUDIO = { barColor: '#F4F7FC' }
/**
 * Comes out as the night background, `isDark`, an empty heading and no animation. It sets no
 * `isTabBar`, and the three pages that take it are not in `TAB_PAGES`, so `go` opens them with
 * `navigateTo` or `redirectTo` and their query stays in the address. `as const` matters for
 * 'none', which would otherwise widen to `string`.
 */
const NIGHT_TAB = { ...NIGHT, ...BARE, animationType: 'none' } as const

/** Every page of the app, declared once. The file of "/pages/a/b" is src/pages/a/b.vue. */
// biome-ignore format: one page a line reads as the table it is
export const pageManifest: Record<string, PageDeclaration> = {
  '/pages/index/index': { meta: { title: '首页', auth: false, sync: true, group: '商城' }, style: { ...TAB, ...PULL_DOWN, backgroundColor: '#F4F7FC', ...BARE, ...SKY, ...WHITE }, aliasPath: '/' },
  '/pages/index/user': { meta: { title: '个人中心', sync: true, group: '商城' }, style: { ...TAB, ...PULL_DOWN, backgroundColor: '#F4F7FC', ...BARE, ...SKY, barColor: '#d3e2ff' } },
  '/pages/index/category': { meta: { title: '商品分类', sync: true, group: '商城' }, style: { ...TAB, ...PALE } },
  '/pages/index/cart': { meta: { title: '购物车', sync: true, group: '商城' }, style: TAB },
  '/pages/index/login': { style: { title: '登录', disableScroll: true, ...KEYBOARD, ...BARE, backdrop: 'dusk' } },
  '/pages/index/search': { meta: { title: '搜索', sync: true, group: '商城' }, style: { ...WHITE, heading: '' } },
  '/pages/index/page': { meta: { title: '自定义页面', auth: false, sync: true, group: '商城' }, style: { title: '' } },
  '/pages/notice/index': { meta: { title: '公告', auth: false, sync: true, group: '商城' } },
  '/pages/notice/detail': { meta: { title: '公告详情', auth: false, sync: true, group: '商城' } },
  '/pages/movie/index': { meta: { title: '电影票', auth: false, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/movie/city': { meta: { title: '选择城市', auth: false, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/movie/film': { meta: { title: '影片详情', auth: false, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/movie/cinema': { meta: { title: '影院场次', auth: false, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/movie/seats': { meta: { title: '选择座位', auth: false, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/movie/confirm': { meta: { title: '确认购票', auth: true, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/movie/order-list': { meta: { title: '电影票订单', auth: true, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/movie/order-detail': { meta: { title: '电影票详情', auth: true, sync: true, group: '生活服务' }, style: WHITE },
  '/pages/brand/list': { meta: { title: '全部品牌', auth: false, sync: true, group: '商城' } },
  '/pages/update/index': { style: { title: '资源更新', disableScroll: true, ...BARE } },
  '/pages/quantum/index': { meta: { title: '量子计算机', auth: false, sync: true, group: 'Tav玩游戏' }, style: NIGHT },
  '/pages/send/fastMail': { meta: { title: '快递寄件', auth: true, sync: true, group: '便民服务' }, style: { ...SKY, heading: '寄快递' } },
  '/pages/goods/index': { meta: { title: '普通商品', sync: true, group: '商品' }, style: { title: '商品详情', ...BARE, ...WHITE } },
  '/pages/goods/groupon': { meta: { title: '拼团商品', sync: true, group: '商品' }, style: { ...BARE, ...WHITE } },
  '/pages/goods/seckill': { meta: { title: '秒杀商品', sync: true, group: '商品' }, style: { ...BARE, ...WHITE } },
  '/pages/goods/point': { meta: { title: '积分商品', sync: true, group: '商品' }, style: { ...BARE, ...WHITE } },
  '/pages/goods/list': { meta: { title: '商品列表', sync: true, group: '商品' }, style: { ...WHITE, heading: '' } },
  '/pages/goods/comment/add': { meta: { auth: true }, style: { title: '评价商品', heading: '评价' } },
  '/pages/goods/comment/list': { style: { title: '商品评价', heading: '全部评论' } },
  '/pages/store/index': { meta: { title: '店铺主页', auth: false, sync: true, group: '商城' }, style: { heading: '店铺' } },
  '/pages/order/detail': { meta: { title: '订单详情', auth: true }, style: BAND },
  '/pages/order/confirm': { meta: { title: '确认订单', auth: true } },
  '/pages/order/list': { meta: { title: '用户订单', auth: true, sync: true, group: '订单中心' }, style: { title: '我的订单', ...PULL_DOWN, ...PALE } },
  '/pages/order/aftersale/apply': { meta: { title: '申请售后', auth: true } },
  '/pages/order/aftersale/return-delivery': { meta: { title: '退货物流', auth: true } },
  '/pages/order/aftersale/list': { meta: { title: '售后订单', auth: true, sync: true, group: '订单中心' }, style: { title: '售后列表' } },
  '/pages/order/aftersale/detail': { meta: { title: '售后详情', auth: true }, style: BAND },
  '/pages/order/aftersale/log': { meta: { title: '售后进度', auth: true } },
  '/pages/order/express/log': { meta: { title: '物流轨迹', auth: true }, style: { heading: '物流追踪' } },
  '/pages/user/wallet/withdraw': { meta: { title: '余额提现', auth: true, sync: true, group: '钱包' }, style: DEEP_BAND },
  '/pages/user/info': { meta: { title: '用户信息', auth: true, sync: true, group: '用户中心' }, style: { title: '个人资料', ...SKY } },
  '/pages/user/merchant-onboarding': { meta: { title: '商家入驻', auth: true, sync: true, group: '用户中心' }, style: SKY },
  '/pages/user/goods-collect': { meta: { title: '商品收藏', auth: true, sync: true, group: '用户中心' }, style: { title: '我的收藏', heading: '商品收藏' } },
  '/pages/user/goods-log': { meta: { title: '浏览记录', auth: true, sync: true, group: '用户中心' }, style: { title: '我的足迹' } },
  '/pages/user/address/list': { meta: { title: '地址管理', auth: true, sync: true, group: '用户中心' }, style: { title: '收货地址' } },
  '/pages/user/address/edit': { meta: { title: '编辑地址', auth: true }, style: { heading: '' } },
  '/pages/user/goods_details_store/index': { meta: { title: '地址管理', auth: true, sync: true, group: '用户中心' }, style: { title: '自提门店', heading: '选择自提门店' } },
  '/pages/user/wallet/money': { meta: { title: '用户余额', auth: true, sync: true, group: '用户中心' }, style: { title: '我的余额', heading: '钱包' } },
  '/pages/user/wallet/score': { meta: { title: '用户积分', auth: true, sync: true, group: '用户中心' }, style: { title: '我的积分', ...DEEP_BAND } },
  '/pages/commission/index': { meta: { title: '分销中心', auth: true, sync: true, group: '分销商城' }, style: { title: '分销', ...BAND, heading: '分销中心' } },
  '/pages/commission/wallet': { meta: { title: '用户佣金', auth: true, sync: true, group: '分销中心' }, style: { title: '我的佣金', heading: '佣金' } },
  '/pages/commission/goods': { meta: { title: '推广商品', auth: true, sync: true, group: '分销商城' } },
  '/pages/commission/order': { meta: { title: '分销订单', auth: true, sync: true, group: '分销商城' } },
  '/pages/commission/team': { meta: { title: '我的团队', auth: true, sync: true, group: '分销商城' } },
  '/pages/commission/promoter': { meta: { title: '推广人排行榜', auth: true, sync: true, group: '分销商城' }, style: SKY },
  '/pages/commission/commission-ranking': { meta: { title: '佣金排行榜', auth: true, sync: true, group: '分销商城' }, style: SKY },
  '/pages/commission/withdraw': { meta: { title: '申请提现', auth: true, sync: true, group: '分销商城' }, style: DEEP_BAND },
  '/pages/app/sign': { meta: { title: '签到中心', auth: true, sync: true, group: '应用' }, style: { ...SKY, heading: '签到有礼' } },
  '/pages/public/wechat-bind': { meta: { title: '微信绑定', auth: false, group: '通用' }, style: BARE },
  '/pages/public/invite': { meta: { title: '邀请注册', auth: false, group: '通用' }, style: { ...KEYBOARD, ...BARE } },
  '/pages/public/register-success': { meta: { title: '注册成功', auth: false, group: '通用' }, style: BARE },
  '/pages/public/setting': { meta: { title: '系统设置', sync: true, group: '通用' } },
  '/pages/public/richtext': { meta: { title: '富文本', sync: true, group: '通用' }, style: { heading: '' } },
  '/pages/public/faq': { meta: { title: '常见问题', sync: true, group: '通用' } },
  '/pages/public/error': { style: { title: '错误页面' } },
  '/pages/public/webview': { style: { title: '', ...WHITE } },
  '/pages/coupon/list': { meta: { title: '领券中心', sync: true, group: '优惠券' }, style: { heading: '优惠券' } },
  '/pages/coupon/detail': { meta: { title: '优惠券详情', auth: false, sync: true, group: '优惠券' }, style: { title: '优惠券', ...SKY, heading: '优惠券详情' } },
  '/pages/chat/index': { meta: { title: '客服', auth: true, sync: true, group: '客服' }, style: { ...KEYBOARD, ...BAND } },
  '/pages/active/privilege/index': { meta: { title: '权益中心', auth: false, group: '生活服务' }, style: { ...BARE, barColor: '#1D1E37' } },
  '/pages/active/privilege/search': { meta: { title: '搜索权益', auth: false, group: '生活服务' }, style: { title: '搜索', ...WHITE, heading: '搜索权益' } },
  '/pages/active/privilege/detail': { meta: { title: '权益商品', auth: true, group: '生活服务' }, style: WHITE },
  '/pages/active/privilege/confirm': { meta: { title: '确认订单', auth: true, group: '生活服务' }, style: WHITE },
  '/pages/active/privilege/pay-success': { meta: { title: '支付结果', auth: true, group: '生活服务' }, style: { ...WHITE, heading: '充值' } },
  '/pages/active/privilege/order-list': { meta: { title: '权益订单', auth: true, group: '生活服务' }, style: WHITE },
  '/pages/active/privilege/order-detail': { meta: { title: '订单详情', auth: true, group: '生活服务' }, style: WHITE },
  '/pages/ai-home/index': { meta: { title: 'AI创作', auth: true, sync: true, group: 'AI' }, style: STUDIO },
  '/pages/ai-tools/index': { meta: { title: '创作专区', auth: true, group: 'AI' }, style: { ...STUDIO, heading: '' } },
  '/pages/ai-women-studio/index': { meta: { title: '她创作', auth: true, group: 'AI' }, style: STUDIO },
  '/pages/ai/index': { meta: { title: 'Tav想', auth: true, sync: true, group: 'AI' }, style: { ...KEYBOARD, ...SKY, barColor: '#D3E2FF' } },
  '/pages/ai-inspiration/index': { meta: { title: '灵感广场', auth: true, group: 'AI' }, style: { ...PULL_DOWN, ...STUDIO } },
  '/pages/work-detail/index': { meta: { title: '作品详情', auth: true, group: 'AI' }, style: { ...PULL_DOWN, ...STUDIO } },
  '/pages/ai-works/index': { meta: { title: '我的作品', auth: true, group: 'AI' }, style: { ...STUDIO, heading: '作品' } },
  '/pages/ai-works/material-library': { meta: { title: '素材库', auth: true, group: 'AI' } },
  '/pages/ai-create/index': { meta: { title: 'AI 创作', auth: true, group: 'AI' }, style: { ...WHITE, heading: '' } },
  '/pages/user-extra/ai-token': { meta: { title: 'AI Token', auth: true, group: 'AI' }, style: { ...PULL_DOWN, ...SKY } },
  '/pages/benefit/index': { meta: { title: '权益兑换', auth: false, group: '生活服务' }, style: SKY },
  '/pages/benefit/detail': { meta: { title: '权益详情', auth: false, group: '生活服务' } },
  '/pages/benefit/confirm': { meta: { title: '确认权益订单', auth: false, group: '生活服务' }, style: { heading: '确认订单' } },
  '/pages/benefit/order-list': { meta: { title: '我的权益', auth: false, group: '生活服务' } },
  '/pages/benefit/order-detail': { meta: { title: '权益订单详情', auth: false, group: '生活服务' }, style: SKY },
  '/pages/recharge/index': { meta: { title: '充值中心', auth: false, group: '生活服务' }, style: WHITE },
  '/pages/recharge/confirm-order': { style: { title: '确认订单', heading: '充值中心' } },
  '/pages/recharge/coupon-select': { style: { title: '选择优惠', ...STUDIO } },
  '/pages/recharge/order-list': { style: { title: '订单列表', ...WHITE, heading: '充值订单' } },
  '/pages/recharge/order-detail': { style: { title: '订单详情', ...WHITE } },
  '/pages/recharge/aftersale-list': { style: { title: '售后订单', heading: '售后工单' } },
  '/pages/recharge/aftersale-detail': { style: { title: '售后详情' } },
  '/pages/recharge/aftersale-apply': { style: { title: '申请售后', heading: '提交售后' } },
  '/pages/recharge/history': { style: { title: '历史充值' } },
  '/pages/recharge/pay_result': { style: { title: '充值结果' } },
  '/pages/recharge/test': { style: { title: '充值中心', heading: '' } },
  '/pages/pay/index': { style: { title: '收银台', ...SKY, heading: '订单支付' } },
  '/pages/pay/alipay_invoke/index': { style: { title: '支付' } },
  '/pages/pay/order-detail/index': { style: { title: '订单详情', backgroundColor: '#f6f7fb' } },
  '/pages/pay/result': { style: { title: '支付结果' } },
  '/pages/pay/recharge': { meta: { title: '充值余额', auth: true, sync: true, group: '支付' }, style: { ...BAND, heading: '充值' } },
  '/pages/pay/recharge-log': { meta: { title: '充值记录', auth: true, sync: true, group: '支付' } },
  '/pages/activity/mecha-defense': { meta: { title: '机甲入侵保卫战', auth: false, group: '营销活动' }, style: { ...NIGHT, navigationStyle: 'default' } },
  '/pages/activity/mecha-defense2': { meta: { title: '算力解密', auth: false, group: '营销活动' }, style: { ...NIGHT, navigationStyle: 'default' } },
  '/pages/activity/manager-verify': { meta: { title: '店长核验', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/manager-verify-result': { meta: { title: '核验结果', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/electricity': { meta: { title: '电力不足', auth: false, group: '营销活动' }, style: { ...NIGHT, heading: '' } },
  '/pages/activity/electricity-buy': { meta: { title: '购买电力卡', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/nearby-manager': { meta: { title: '附近店长', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/collection': { meta: { title: '成为收藏家', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/collection-confirm': { meta: { title: '确认参与收藏', auth: true, group: '营销活动' }, style: { ...NIGHT, heading: '成为收藏家' } },
  '/pages/activity/my-collector': { meta: { title: '我是收藏家', auth: true, group: '营销活动' }, style: NIGHT },
  '/pages/activity/compute-collection': { meta: { title: '算力收藏夹', auth: false, group: '营销活动' }, style: { ...NIGHT, title: '算力收藏家' } },
  '/pages/activity/compute-transfer': { meta: { title: '算力传输', auth: true, group: '营销活动' }, style: NIGHT },
  '/pages/activity/compute-detail': { meta: { title: '算力明细', auth: true, group: '营销活动' }, style: { ...NIGHT, ...PULL_DOWN } },
  '/pages/activity/orders': { meta: { title: '我的订单', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/electricity-record': { meta: { title: '电力卡记录', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/operations-bureau': { meta: { title: '运维管理局', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/asset-report': { meta: { title: '资产报表', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/help-center': { meta: { title: '帮助中心', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/real-name': { meta: { title: '实名认证', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/social-info': { meta: { title: '社交信息', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/business-service': { meta: { title: '商务客服', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/manager-center': { meta: { title: '店长中心', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/apply-manager': { meta: { title: '申请店长', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/compute-center': { meta: { title: '智算中心', auth: false, group: '营销活动' }, style: NIGHT_TAB },
  '/pages/activity/compute-center-detail': { meta: { title: '算力中心详情', auth: true, group: '营销活动' }, style: { ...NIGHT, heading: '' } },
  '/pages/activity/compute-ecosystem': { meta: { title: '算力生态', auth: false, group: '营销活动' }, style: NIGHT },
  '/pages/activity/fun-game': { meta: { title: 'Tav玩游戏', auth: false, group: '营销活动' }, style: NIGHT_TAB },
  '/pages/activity/compute-account': { meta: { title: '算力账号', auth: false, group: '营销活动' }, style: NIGHT_TAB },
  '/pages/activity/groupon/detail': { style: { title: '拼团详情', ...BAND } },
  '/pages/activity/groupon/order': { meta: { title: '拼团订单', auth: true, sync: true, group: '营销活动' }, style: { title: '我的拼团', ...PULL_DOWN } },
  '/pages/activity/index': { meta: { title: '营销商品', sync: true, group: '营销活动' }, style: { heading: '' } },
  '/pages/activity/groupon/list': { meta: { title: '拼团活动', sync: true, group: '营销活动' }, style: { ...BARE, ...BAND, barColor: '#4f3fd0' } },
  '/pages/activity/seckill/list': { meta: { title: '秒杀活动', sync: true, group: '营销活动' }, style: { ...BARE, ...BAND, barColor: '#c23a28' } },
  '/pages/activity/point/list': { meta: { title: '积分商城', sync: true, group: '营销活动' } },
}
