import { useAppStore } from './app'
import { useCartStore } from './cart'
import { useModalStore } from './modal'
import { useOrderStore } from './order'
import { useSysStore } from './sys'
import { useUserStore } from './user'

const STORES = {
  app: useAppStore,
  cart: useCartStore,
  modal: useModalStore,
  order: useOrderStore,
  sys: useSysStore,
  user: useUserStore,
}

export const $store = <Name extends keyof typeof STORES>(id: Name) => STORES[id]() as ReturnType<(typeof STORES)[Name]>
