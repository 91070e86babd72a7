/*
 * Reads and saves the member's QQ and WeChat contacts, without a loading indicator.
 */
import { LOGIN_NO_LOADING } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

export interface ContactProfile {
  qq: string
  wechat: string
}

/**
 * The current time changes the URL from call to call, so a cached answer is not reused.
 */
export const getContact = () =>
  request<Partial<ContactProfile> | null>({
    url: '/member/user-profile/contact/get',
    params: { cacheBust: Date.now() },
    custom: LOGIN_NO_LOADING,
  })

export const saveContact = (data: ContactProfile) =>
  request<boolean>({ url: '/member/user-profile/contact/save', method: 'PUT', data, custom: LOGIN_NO_LOADING })
