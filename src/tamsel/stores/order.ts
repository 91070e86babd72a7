import { defineStore } from 'pinia'

/** What the recharge pages hand to each other. */
export const useOrderStore = defineStore('order', {
  state: () => ({
    /** The draft that the entry page hands to the confirm page. */
    orderData: undefined as Record<string, unknown> | undefined,
    /** The number chosen on the history page, for the entry page to fill in. */
    historyPhone: '',
  }),
  actions: {
    setOrderData(draft: Record<string, unknown> | undefined) {
      this.orderData = draft
    },
    setHistoryPhone(phone: string) {
      this.historyPhone = phone
    },
  },
})
