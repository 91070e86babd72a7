import { KitError } from '../error'
import { hostObject } from '.'

/** A position as the phone gives it. Geocoders put place names here or under `address`, and write "[]" for none. */
export interface RawLocation {
  latitude: number
  longitude: number
  /** In metres. */
  accuracy: number
  city?: unknown
  province?: unknown
  address?: { city?: unknown; province?: unknown }
}

const REQUEST = { type: 'wgs84', geocode: true, isHighAccuracy: true, highAccuracyExpireTime: 5000 }

export type LocationAnswer = { ok: true; location: RawLocation } | { ok: false; message: string }

/** `window.VoltaraLocation` */
export interface HostLocation {
  /** The system's own switch, for all apps. */
  isEnabled(): boolean
  getLocation(request: typeof REQUEST, answer: (result: LocationAnswer) => void): void
}

const hostLocation = () => hostObject<HostLocation>('VoltaraLocation')

export const isLocationEnabled = () => hostLocation()?.isEnabled() ?? 'geolocation' in navigator

/** A browser knows no place names. */
function askBrowser(answer: (result: LocationAnswer) => void) {
  navigator.geolocation.getCurrentPosition(
    ({ coords: { latitude, longitude, accuracy } }) =>
      answer({ ok: true, location: { latitude, longitude, accuracy } }),
    error => answer({ ok: false, message: error.code === error.PERMISSION_DENIED ? 'auth denied' : 'no position' }),
    { enableHighAccuracy: true },
  )
}

/** One position, in WGS-84 degrees. It sets no time limit. */
export async function getWgs84Location() {
  const host = hostLocation()
  const result = await new Promise<LocationAnswer>(answer =>
    host ? host.getLocation(REQUEST, answer) : askBrowser(answer),
  )
  if (!result.ok) throw new KitError('getLocation', result.message)
  return { ...result.location, coordinateSystem: 'wgs84' }
}
