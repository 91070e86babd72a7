import { activate, getRunningList } from '@/tamsel/api/energy/facility'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { sendOnce } from '@/tamsel/composables/send-once'
import { itemsOf } from '@/tamsel/helper/list'
import { unwrap } from '@/tamsel/request'

async function countFacilities(facilityTypeCode: string) {
  const list = await unwrap(getRunningList({ facilityTypeCode }))
  return itemsOf(list?.runningFacilities).length + itemsOf(list?.activatingOrders).length
}

/** Activates one more facility of the type. The compute centre and the detail page share the key of an open one. */
export const activateOnce = (facilityTypeCode: string, rules: { newNumber?(): string } = {}) =>
  sendOnce({
    title: '激活设施',
    key: { ...persistentKey(`facility-activate:${facilityTypeCode}`, facilityTypeCode), ...rules },
    send: requestNo => activate({ facilityTypeCode, requestNo }),
    look: () => countFacilities(facilityTypeCode),
  })
