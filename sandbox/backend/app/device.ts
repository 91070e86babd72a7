import type { LocationReportPayload } from '@/tamsel/api/app/device'
import { memberState } from '../core/accounts'
import { type Call, defineArea } from '../core/area'

export type Position = Pick<LocationReportPayload, 'latitude' | 'longitude'>

/** Where the member was last reported to be. */
export const whereaboutsOf = memberState((): { position?: Position } => ({}))

// Of all reports only the position is kept; tests see what was sent through the `calls` control.
export default defineArea({
  operations: {
    'POST /app/device/report': () => true,

    'POST /app/device/report-permissions': () => true,

    'POST /app/device/report-location'({ world, member, body: { latitude, longitude } }: Call<LocationReportPayload>) {
      whereaboutsOf(world, member).position = { latitude, longitude }
      return true
    },
  },
})
