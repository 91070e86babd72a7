// What the five benefit pages do alike.
import { parseQuery, splitAddress } from '@/kit/pages'
import { useLoginGuard } from '@/tamsel/composables/use-login-guard'
import { copyText } from '@/tamsel/helper/copy'
import { errorText } from '@/tamsel/helper/error'
import { withQuery } from '@/tamsel/helper/query'
import { textOf } from '@/tamsel/helper/text'
import { toast } from '@/tamsel/helper/toast'
import { openPage } from '@/tamsel/router'
import { sanitizeBenefitRedirect } from '@/tamsel/router/return-targets'

type BenefitPage = 'index' | 'detail' | 'confirm' | 'order-list' | 'order-detail'

export const openBenefitPage = (page: BenefitPage, query: object = {}) => openPage(`/pages/benefit/${page}`, query)

/** What is no error is a call for a login, and its popup says it all. */
export const toastBenefitError = (error: unknown) =>
  error instanceof Error && toast(errorText(error, '操作失败，请稍后重试'))

export const copyBenefitText = (value: unknown) => textOf(value) && copyText(String(value))

/** Where the login returns to: this page with its ids, and without whatever else its address has gathered. */
export function benefitLoginTarget(url: string) {
  const [path, queryText] = splitAddress(url)
  const query = parseQuery(queryText)
  const ids = ['id', 'skuId', 'payOrderId'].filter(key => query[key]).map(key => [key, query[key]])
  return sanitizeBenefitRedirect(ids.length > 0 ? withQuery(path, Object.fromEntries(ids)) : url)
}

export const useBenefitLogin = () => useLoginGuard(benefitLoginTarget)
