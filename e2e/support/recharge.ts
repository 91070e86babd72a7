import type { Locator } from '@playwright/test'

export const button = (scope: Locator, name: string | RegExp) => scope.getByRole('button', { name, exact: true })
export const tap = (scope: Locator, name: string | RegExp) => button(scope, name).click()
export const phoneField = (top: Locator) => top.getByPlaceholder('请输入11位手机号')
export const orderCard = (top: Locator, id: number) => top.getByRole('article').filter({ hasText: String(id) })
