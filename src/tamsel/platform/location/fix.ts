/*
 * Turns a raw position from the host into the one form that is cached and reported.
 * normalizeLocationFix converts or merely checks the coordinates, then judges the accuracy, and
 * throws a TypeError when either is unusable. It keeps no state and takes the time from its
 * caller.
 */
import gcoord from 'gcoord'
import type { RawLocation } from '@/kit/host/location'
import { onlyText } from '@/tamsel/helper/text'

export const COORDINATE_SYSTEM_GCJ02 = 'gcj02'

/**
 * Inclusive: 1000 passes and 1200 throws. Reports to the backend use the same limit.
 */
export const WORST_ACCURACY_M = 1000

export interface LocationFix {
  /** GCJ-02 degrees, as Chinese maps and the backend use them. */
  latitude: number
  longitude: number
  /** In metres. */
  accuracy: number
  coordinateSystem: typeof COORDINATE_SYSTEM_GCJ02
  /** ISO time text. */
  locatedAt: string
  city?: string
  province?: string
}

function checkCoordinates(latitude: number, longitude: number) {
  if (![latitude, longitude].every(Number.isFinite)) throw new TypeError('Invalid location coordinates')
  return { latitude, longitude }
}

/** Outside China the two systems are the same. */
export function wgs84ToGcj02(wgsLatitude: number, wgsLongitude: number) {
  checkCoordinates(wgsLatitude, wgsLongitude)
  // gcoord takes and returns longitude first, the reverse of this function's own parameters.
  const [longitude, latitude] = gcoord.transform([wgsLongitude, wgsLatitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude, longitude }
}

function placeName(raw: RawLocation, field: 'city' | 'province') {
  // The field on the fix itself wins over the one in its address. With no usable name the result
  // is an empty object, so the key is absent rather than undefined.
  const name = [raw[field], raw.address?.[field]].map(onlyText).find(text => text && text !== '[]')
  return name ? { [field]: name } : {}
}

export function normalizeLocationFix(raw: RawLocation & { coordinateSystem?: string }, now: number): LocationFix {
  // Just the exact label "wgs84" is shifted; a position with another label or none keeps its
  // degrees.
  const position = (raw.coordinateSystem === 'wgs84' ? wgs84ToGcj02 : checkCoordinates)(raw.latitude, raw.longitude)
  const { accuracy } = raw
  if (!Number.isFinite(accuracy) || accuracy < 0 || accuracy > WORST_ACCURACY_M) {
    throw new TypeError('Invalid location accuracy')
  }
  return {
    ...position,
    accuracy,
    coordinateSystem: COORDINATE_SYSTEM_GCJ02,
    locatedAt: new Date(now).toISOString(),
    ...placeName(raw, 'city'),
    ...placeName(raw, 'province'),
  }
}
