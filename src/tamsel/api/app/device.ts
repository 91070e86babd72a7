import { SILENT } from '@/tamsel/api/options'
import { request } from '@/tamsel/request'

export interface PermissionReport {
  locationPermissionGranted: boolean
  cameraPermissionGranted: boolean
  photoPermissionGranted: boolean
}

export interface LocationReportPayload {
  latitude: number
  longitude: number
  /** Metres. */
  accuracy: number
  coordinateSystem: 'gcj02'
  /** ISO 8601, UTC. */
  locatedAt: string
}

// Reports run in the background, so none shows anything. The device's identity travels in the request headers.

export const report = () => request<boolean>({ url: '/app/device/report', method: 'POST', custom: SILENT })

export const reportPermissions = (data: PermissionReport) =>
  request<boolean>({ url: '/app/device/report-permissions', method: 'POST', data, custom: SILENT })

export const reportLocation = (data: LocationReportPayload) =>
  request<boolean>({ url: '/app/device/report-location', method: 'POST', data, custom: SILENT })
