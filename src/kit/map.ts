import { getDeviceInfo, openUrl } from './device'

interface Place {
  latitude: number
  longitude: number
  name: string
  address: string
  /** From 5 (a country) to 18 (a street). */
  scale?: number
}

/** Shows a place in the system's map. Rejects when the phone has none. */
export function openLocation({ latitude, longitude, name, address, scale = 18 }: Place) {
  const position = `${latitude},${longitude}`
  // Android ends the label at the first closing bracket.
  const label = encodeURIComponent(`${name} ${address}`).replaceAll('(', '%28').replaceAll(')', '%29')
  return openUrl(
    getDeviceInfo().osName === 'ios'
      ? `maps://?ll=${position}&q=${label}&z=${scale}`
      : `geo:${position}?q=${position}(${label})&z=${scale}`,
  )
}
