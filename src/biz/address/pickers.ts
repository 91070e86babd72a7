// The address book and the list of pickup stores answer the page that opened them by an event, then go back.
import { onUnmounted } from 'vue'
import { defineEvent } from '@/kit/events'
import { onShow } from '@/kit/pages'
import type { Address } from '@/tamsel/api/member/address'
import type { PickupStore } from '@/tamsel/api/trade/delivery'
import { go } from '@/tamsel/router'
import { useUserStore } from '@/tamsel/stores/user'

export const SELECT_ADDRESS = defineEvent<{ addressInfo: Address }>('SELECT_ADDRESS')
export const SELECT_ADDRESSES = defineEvent<{ addressList: Address[] }>('SELECT_ADDRESSES')
export const SELECT_PICK_UP_INFO = defineEvent<{ addressInfo: PickupStore }>('SELECT_PICK_UP_INFO')

/**
 * `pickAddress(({ addressInfo }) => …)` opens the picker and hears its one answer. A picker that is left without a
 * choice leaves no listener behind, which would catch the answer meant for another page.
 */
export function usePickers() {
  const user = useUserStore()
  let off: (() => void) | undefined
  const stopListening = () => off?.()

  function picker<Choice>(url: string, event: ReturnType<typeof defineEvent<Choice>>) {
    return (take: (choice: Choice) => void) => {
      stopListening()
      go(url)
      // A visitor is asked to sign in instead, and taps again.
      if (!user.isLogin) return
      off = event.on(choice => {
        stopListening()
        take(choice)
      })
    }
  }

  onShow(stopListening)
  onUnmounted(stopListening)

  return {
    pickAddress: picker('/pages/user/address/list?type=select', SELECT_ADDRESS),
    pickAddresses: picker('/pages/user/address/list?type=select-multiple', SELECT_ADDRESSES),
    pickStore: picker('/pages/user/goods_details_store/index', SELECT_PICK_UP_INFO),
  }
}
