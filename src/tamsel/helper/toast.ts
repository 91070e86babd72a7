import { showToast } from '@/kit/messages'

export const toast = (text: string) => showToast(text)

export const toastSuccess = (text: string) => showToast(text, { icon: 'success' })

export const toastError = (text: string) => showToast(text, { icon: 'error' })
