import { reactive, ref, shallowRef } from 'vue'
import type { GoodsSku } from '@/tamsel/api/product/spu'
import type { OrderConfirmPayload } from '@/tamsel/api/trade/order'
import { go } from '@/tamsel/router'

type PickedSku = GoodsSku & { count: number }

/**
 * The SKU picker of a group buy, a flash sale or the points mall, up to the order confirm page:
 * `<s-select-seckill-sku :show="picker.isOpen" v-on="picker.listeners" />`. `terms` names the activity in the order.
 */
export function useActivityPicker(terms: () => Omit<OrderConfirmPayload, 'items' | 'order_type'>) {
  const isOpen = ref(false)
  const sku = shallowRef<PickedSku>()

  function open() {
    isOpen.value = true
  }

  function close() {
    isOpen.value = false
  }

  function change(chosen: PickedSku | undefined) {
    sku.value = chosen
  }

  function buy({ id, count }: PickedSku) {
    const payload: OrderConfirmPayload = { order_type: 'goods', ...terms(), items: [{ skuId: id, count }] }
    close()
    go('/pages/order/confirm', { data: JSON.stringify(payload) })
  }

  return reactive({ isOpen, sku, open, listeners: { change, buy, close } })
}
