export const HOME_PAGE = '/pages/index/index'
export const CATEGORY_PAGE = '/pages/index/category'
export const CART_PAGE = '/pages/index/cart'
export const USER_CENTER_PAGE = '/pages/index/user'
export const LOGIN_PAGE = '/pages/index/login'
export const ERROR_PAGE = '/pages/public/error'
export const SETTING_PAGE = '/pages/public/setting'
export const RECHARGE_PAGE = '/pages/recharge/index'
export const AI_HOME_PAGE = '/pages/ai-home/index'

export const TAB_PAGES = [HOME_PAGE, CATEGORY_PAGE, CART_PAGE, USER_CENTER_PAGE]

/** Where a visit mostly goes, the likeliest first: goods, search, the tabs, the services, and the rest of a purchase. */
export const LIKELY_PAGES = [
  '/pages/goods/index',
  '/pages/index/search',
  ...TAB_PAGES,
  RECHARGE_PAGE,
  '/pages/movie/index',
  '/pages/send/fastMail',
  '/pages/order/confirm',
  '/pages/pay/index',
  '/pages/pay/result',
]

/** Addresses that the page layer opens as another page. They are no routes: `go` doesn't know them. */
export const PAGE_ALIASES = { '/': HOME_PAGE, '/pages/login/index': LOGIN_PAGE }
