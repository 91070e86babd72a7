import { toast } from '@/tamsel/helper/toast'

/** Benefit operations fail with the backend's words and leave it to their caller to show them. */
export const toastFailure = (error: unknown, fallback: string) =>
  toast((error instanceof Error && error.message) || fallback)
