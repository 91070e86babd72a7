import { offerStorage, peekStorage } from '@/kit/storage'
import type { MovieCity } from '@/tamsel/api/movie'
import { sameId } from '@/tamsel/helper/id'
import { fieldsOf } from '@/tamsel/helper/record'
import { onlyText, textOf } from '@/tamsel/helper/text'

const CITY_KEY = 'movie:selected-city'
const SOURCE_KEY = 'movie:city-selection-source'

/** How the stored city was chosen. "manual" is for good: the phone's position never overrules the user. */
type CitySource = 'manual' | 'located' | 'fallback'

const isCity = (value: unknown): value is MovieCity => Boolean(fieldsOf(value).id && fieldsOf(value).name)

export function readSelectedCity() {
  const city = peekStorage(CITY_KEY)
  return isCity(city) ? city : null
}

export const readCitySelectionSource = () => peekStorage<CitySource>(SOURCE_KEY)

export function saveSelectedCity(city: MovieCity, source?: CitySource) {
  if (!isCity(city)) return
  offerStorage(CITY_KEY, city)
  if (source) offerStorage(SOURCE_KEY, source)
}

/** "杭州市" → "杭州" */
export const normalizeCityName = (name: unknown) => textOf(name).replace(/(特别行政区|自治州|地区|盟|市)$/, '')

/** Of a position or a geocoder's answer. A municipality has an empty list where its city would be. */
export function geocodeCityName(answer: unknown) {
  const { addressComponent, regeocode, address } = fieldsOf(answer)
  const { city, province } = fieldsOf(addressComponent || fieldsOf(regeocode).addressComponent || address || answer)
  const names = [city, province].map(onlyText)
  return names.find(name => name && name !== '[]') ?? ''
}

export function findCityByName(cities: MovieCity[], name: string) {
  const wanted = normalizeCityName(name)
  return wanted ? cities.find(city => normalizeCityName(city?.name) === wanted) : undefined
}

/** The located city; else the saved one while it is listed; else the first. */
export function resolveMovieCity(saved: MovieCity | null, cities: MovieCity[], locatedName = '', manualOnly = false) {
  const listed = cities.filter(isCity)
  const base =
    listed.find(({ id }) => sameId(id, saved?.id)) ?? listed.find(({ name }) => name === saved?.name) ?? listed[0]
  return manualOnly ? base : (findCityByName(cities, locatedName) ?? base)
}
