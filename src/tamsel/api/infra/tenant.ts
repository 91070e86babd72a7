import { type Id, request } from '@/tamsel/request'

/** @public */
export const getTenantByWebsite = (website: string) =>
  request<{ id: Id; name: string } | null>({
    url: '/system/tenant/get-by-website',
    params: { website },
    custom: { isToken: false },
  })
