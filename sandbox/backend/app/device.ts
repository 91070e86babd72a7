import { defineArea } from '../core/area'

// Nothing in the app reads a report back; tests see what was sent through the `calls` control.
export default defineArea({
  operations: {
    'POST /app/device/report': () => true,

    'POST /app/device/report-permissions': () => true,

    'POST /app/device/report-location': ({ member }) => Boolean(member),
  },
})
