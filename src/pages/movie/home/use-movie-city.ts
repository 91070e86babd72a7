import { ref } from 'vue'
import { getAppAuthorizeSetting } from '@/kit/device'
import { type MovieCity, reverseGeocodeMovieCity } from '@/tamsel/api/movie'
import { singleFlight } from '@/tamsel/helper/async'
import { type LocationFix, locateForeground } from '@/tamsel/platform/location'
import { isBrowser } from '@/tamsel/platform/name'
import {
  findCityByName,
  geocodeCityName,
  readCitySelectionSource,
  readSelectedCity,
  resolveMovieCity,
  saveSelectedCity,
} from '../cities'

const isManual = () => readCitySelectionSource() === 'manual'

async function cityNameAt(position: LocationFix) {
  const { latitude, longitude } = position
  const ownName = geocodeCityName(position)
  if (ownName || !(Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180)) return ownName
  const coarse = { latitude: Number(latitude.toFixed(3)), longitude: Number(longitude.toFixed(3)) }
  return geocodeCityName(await reverseGeocodeMovieCity(coarse))
}

/** Whose films the home page shows: the city that the user chose, else the one that the phone is in. */
export function useMovieCity() {
  const city = ref(readSelectedCity())
  const isLocating = ref(false)
  /** The system's question hides the page, and the city is settled again whenever that shows: it would ask again. */
  let wasRefused = false

  /** Saves the city of the phone's position, unless the user has chosen one meanwhile. */
  const locateMovieCity = singleFlight(async (cities: MovieCity[]) => {
    isLocating.value = true
    try {
      if (wasRefused && (await getAppAuthorizeSetting()).locationAuthorized !== 'authorized') return undefined
      const { status, location: position } = await locateForeground({ purpose: 'movie-city', preferCached: true })
      // A browser keeps the answer by itself.
      wasRefused = !isBrowser() && (status === 'denied' || status === 'blocked')
      if (isManual() || !position || (status !== 'located' && status !== 'cached')) return undefined
      const located = findCityByName(cities, await cityNameAt(position))
      if (located && !isManual()) saveSelectedCity(located, 'located')
      return located
    } catch (error) {
      console.warn('[Movie] The position named no city', error)
      return undefined
    } finally {
      isLocating.value = false
    }
  })

  /** Keeps the city on screen when the backend lists none. */
  async function settle(cities: MovieCity[]) {
    const located = isManual() ? undefined : await locateMovieCity(cities)
    const settled = resolveMovieCity(readSelectedCity(), cities, located?.name, isManual())
    if (settled) {
      city.value = settled
      saveSelectedCity(settled, readCitySelectionSource() || 'fallback')
    }
    return city.value
  }

  return { city, isLocating, settle }
}
