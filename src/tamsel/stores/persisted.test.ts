import { createPinia } from 'pinia'
import { createPersistedState } from 'pinia-plugin-persistedstate'
import { expect, test } from 'vitest'
import { createApp, nextTick } from 'vue'
import { jsonStorage, setStorage } from '@/kit/storage'
import { useAppStore } from './app'
import { useCartStore } from './cart'
import { useOrderStore } from './order'

function startWith(key: string, stored: unknown) {
  setStorage(key, stored)
  const pinia = createPinia().use(createPersistedState({ storage: jsonStorage }))
  createApp({}).use(pinia)
  return pinia
}

test.each([7, [null], { template: null, platform: null }, { template: { basic: [] }, platform: { share: 'link' } }])(
  'an app stored as %j starts from the defaults',
  stored => {
    const app = useAppStore(startWith('app-store', stored))
    expect(app.template.basic).toEqual({})
    expect(app.platform.share.methods).toContain('poster')
  },
)

test('what is sound in a stored template is kept', () => {
  const home = [{ id: 'Carousel' }]
  const stored = { info: null, template: { basic: { tabbar: { items: [null, { text: '首页' }] } }, home } }
  const { info, template } = useAppStore(startWith('app-store', stored))
  expect([info.name, template.basic.tabbar?.items, template.home]).toEqual(['Voltara', [{ text: '首页' }], home])
})

test('a stored cart can be counted, whatever its rows lack', () => {
  const list = [null, 7, { id: 1, count: 2, selected: true, sku: null }]
  const cart = useCartStore(startWith('cart-store', { list, newList: null, editMode: true }))
  expect(cart).toMatchObject({ newList: [], pieceCount: 2, selectedIds: [1], totalPriceSelected: 0 })
})

test.each([
  ['a top-up', 10001, true, {}],
  ['a top-up', 10003, false, {}],
  ['one with digits of an identity card', 10001, false, { identityLast: '1234' }],
])('a reload brings %s of member 10001 back to member %i: %s', async (_, memberId, isThere, fields) => {
  const draft = {
    ordertype: 1,
    id: 7,
    cash: 50,
    noramlPrice: 47.5,
    discountText: '',
    phone: '13800138000',
    ...fields,
  } as const
  useOrderStore(startWith('member-id', 10001)).setOrderData(draft)
  await nextTick()
  expect(!!useOrderStore(startWith('member-id', memberId)).orderData).toBe(isThere)
})
