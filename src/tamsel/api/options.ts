import type { RequestCustom } from '@/tamsel/request'

/** The page shows its own loading state; a failure still gets its toast. */
export const NO_LOADING = { showLoading: false } as const satisfies Partial<RequestCustom>

/** Neither a loading indicator nor an error toast: the caller shows both, or nothing. */
export const SILENT = { showLoading: false, showError: false } as const satisfies Partial<RequestCustom>
