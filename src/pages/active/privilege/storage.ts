export const SEARCH_HISTORY_KEY = 'privilege_search_history_v1'

export const LATEST_ORDER_KEY = 'privilege_latest_order_id'

/** Holds the id of the order that this pay order pays: the cashier hands the result page only its own. */
export const payOrderKey = (payOrderId: number | string) => `privilege_pay_order_${payOrderId}`
