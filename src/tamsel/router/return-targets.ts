// A return target comes back through an address that anybody can write. Each sanitiser lets through only the pages,
// keys and values that it knows, and gives the empty text for everything else.
import { splitAddress } from '@/kit/pages'
import { withQuery } from '@/tamsel/helper/query'
import { parseModuleTarget } from './module-target'
import { RECHARGE_PAGE } from './paths'

interface Rule {
  /** The keys that are kept, in the order they are written back, with the values they may have. */
  keys: Record<string, RegExp>
  needs?: 'all' | 'any'
}

const ID = /^\d{1,19}$/
const SHORT_TEXT = /^.{0,256}$/s

const RECHARGE_RULES: Record<string, Rule> = { [RECHARGE_PAGE]: { keys: { type: /^[12]$/ } } }

const BENEFIT_RULE: Rule = { keys: { id: SHORT_TEXT, skuId: SHORT_TEXT, payOrderId: SHORT_TEXT } }
const BENEFIT_REDIRECT_PAGES = ['index', 'detail', 'confirm', 'order-list', 'order-detail'].map(
  page => `/pages/benefit/${page}`,
)
const BENEFIT_RULES = {
  ...RECHARGE_RULES,
  ...Object.fromEntries(BENEFIT_REDIRECT_PAGES.map(page => [page, BENEFIT_RULE])),
}

const MOVIE_REDIRECT_RULES: Record<string, Rule> = {
  '/pages/movie/seats': {
    keys: { cityId: ID, cinemaId: ID, filmId: ID, date: /^\d{4}-\d{2}-\d{2}$/, showId: /^[\w-]{1,64}$/ },
    needs: 'all',
  },
  '/pages/movie/confirm': { keys: {} },
  '/pages/movie/order-list': { keys: {} },
  '/pages/movie/order-detail': { keys: { id: ID, payOrderId: ID }, needs: 'any' },
}

/** Where the AI studio asks for a login. These take any query, as they do from a link. */
const STUDIO_REDIRECT_PAGES = ['/pages/ai-create/index', '/pages/ai/index', '/pages/user-extra/ai-token']

/** A target may arrive encoded once. A malformed escape, here or in `clean`, spoils the whole target. */
function sanitiser(clean: (target: string) => string, encodedStart = /^%2f/i) {
  return (value: unknown) => {
    const text = String(value ?? '')
    try {
      return clean(encodedStart.test(text) ? decodeURIComponent(text) : text)
    } catch {
      return ''
    }
  }
}

function allowedFields(queryText: string, { keys }: Rule) {
  const fields = new Map<string, string>()
  for (const pair of queryText.split('&')) {
    const [rawKey = '', ...rawValue] = pair.split('=')
    const key = decodeURIComponent(rawKey)
    if (!Object.hasOwn(keys, key)) continue
    const value = decodeURIComponent(rawValue.join('='))
    if (fields.has(key) || !keys[key]?.test(value)) return undefined
    fields.set(key, value)
  }
  return fields
}

function byRules(rules: Record<string, Rule>) {
  return sanitiser(target => {
    const [path = '', queryText = '', ...rest] = target.split('?')
    const rule = Object.hasOwn(rules, path) ? rules[path] : undefined
    const fields = rule && rest.length === 0 && !target.includes('#') && allowedFields(queryText, rule)
    if (!fields) return ''
    const keys = Object.keys(rule.keys)
    if (rule.needs && fields.size < (rule.needs === 'all' ? keys.length : 1)) return ''
    return withQuery(path, Object.fromEntries(keys.map(key => [key, fields.get(key) || undefined])))
  })
}

export const sanitizeRechargeRedirect = byRules(RECHARGE_RULES)
export const sanitizeBenefitRedirect = byRules(BENEFIT_RULES)
export const sanitizeMovieRedirect = byRules(MOVIE_REDIRECT_RULES)

export const sanitizeStudioRedirect = sanitiser(target =>
  STUDIO_REDIRECT_PAGES.includes(splitAddress(target)[0]) ? target : '',
)

export const sanitizeModuleRedirect = sanitiser(
  target => (parseModuleTarget(target) ? target : ''),
  /^(%2f|module%3a)/i,
)

/** The page path alone. */
export const sanitizeLoginFrom = sanitiser(target => {
  const path = `/${target.replace(/^\/+/, '').split('?')[0]}`
  return /^\/(?:pages|subPackages)\/[\w./-]+$/.test(path) && !path.includes('..') ? path : ''
})
