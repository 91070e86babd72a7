// The app's own update check reads the update manifest instead, so nothing reads these answers.
import { NO_LOADING } from '@/tamsel/api/options'
import { getInstallId } from '@/tamsel/platform/device'
import { request } from '@/tamsel/request'

const custom = { ...NO_LOADING, isToken: false }

const withInstallId = (fields: object) => ({ ...fields, installId: getInstallId() })

/** @public */
export const check = (fields: object = {}) =>
  request({ url: '/app/version-info/check', params: withInstallId(fields), custom })

/** @public */
export const checkWgtBatch = (fields: object = {}) =>
  request({ url: '/app/version-info/wgt/check', method: 'POST', data: withInstallId(fields), custom })
