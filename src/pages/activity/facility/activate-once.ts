import { activate, getRunningList } from '@/tamsel/api/energy/facility'
import { persistentKey } from '@/tamsel/api/energy/helpers'
import { SILENT } from '@/tamsel/api/options'
import { sendOnce } from '@/tamsel/composables/send-once'
import { itemsOf } from '@/tamsel/helper/list'
import { unwrap } from '@/tamsel/request'

/** Their places, not their ids: an order becomes a facility with an id of its own, and is still no further one. */
async function facilitiesOf(facilityTypeCode: string) {
  const list = await unwrap(getRunningList({ facilityTypeCode }, SILENT))
  return [...itemsOf(list?.runningFacilities), ...itemsOf(list?.activatingOrders)].map((_facility, place) => place)
}

/** Activates one more facility of the type. The compute centre and the detail page share the key of an open one. */
export const activateOnce = (facilityTypeCode: string, rules: { newNumber?(): string } = {}) =>
  sendOnce(
    { ...persistentKey(`facility-activate:${facilityTypeCode}`, facilityTypeCode), ...rules },
    requestNo => activate({ facilityTypeCode, requestNo }),
    () => facilitiesOf(facilityTypeCode),
  )
