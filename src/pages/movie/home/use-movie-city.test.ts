import { beforeEach, expect, test, vi } from 'vitest'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { type LocationFix, type LocationResult, locateForeground } from '@/tamsel/platform/location'
import { readCitySelectionSource, readSelectedCity, saveSelectedCity } from '../cities'
import { useMovieCity } from './use-movie-city'

vi.mock('@/tamsel/platform/location', () => ({ locateForeground: vi.fn() }))

const backend = useStandIn()
const phone = useSimulatedPhone()
const locate = vi.mocked(locateForeground)
const [BEIJING, HANGZHOU, CHENGDU] = [
  { id: 1, name: '北京' },
  { id: 5, name: '杭州' },
  { id: 6, name: '成都' },
]
const CITIES = [BEIJING, HANGZHOU, CHENGDU]

const at = (fix: Partial<LocationFix>): LocationResult => ({ status: 'located', location: fix as LocationFix })
const stored = () => [readSelectedCity()?.name, readCitySelectionSource()]

beforeEach(() => void locate.mockReset())

test.each<[string, LocationResult, string[]]>([
  ['names its city', at({ city: '杭州市' }), ['杭州', 'located']],
  ['is in a municipality', at({ city: '[]', province: '北京市' }), ['北京', 'located']],
  ['is in no listed city', at({ city: '拉萨市' }), ['北京', 'fallback']],
  ['is refused', { status: 'cancelled' }, ['北京', 'fallback']],
])('a position that %s', async (_, result, outcome) => {
  locate.mockResolvedValue(result)
  await useMovieCity().settle(CITIES)
  expect(stored()).toEqual(outcome)
  expect(await backend.calls('/movie/reverse-geocode')).toEqual([])
})

test('a position without a name goes to the geocoder, coarsened', async () => {
  locate.mockResolvedValue(at({ latitude: 30.572_812, longitude: 104.066_49 }))
  await useMovieCity().settle(CITIES)
  expect(stored()).toEqual(['成都', 'located'])
  expect(await backend.calls('/movie/reverse-geocode')).toMatchObject([
    { query: { latitude: '30.573', longitude: '104.066' } },
  ])
})

test('a city chosen while locating holds, and the position is never asked again', async () => {
  locate.mockImplementation(async () => {
    saveSelectedCity(CHENGDU, 'manual')
    return at({ city: '杭州市' })
  })
  const { settle } = useMovieCity()
  expect(await settle(CITIES)).toEqual(CHENGDU)
  expect(await settle([])).toEqual(CHENGDU)
  expect(await settle([HANGZHOU])).toEqual(HANGZHOU)
  expect(stored()).toEqual(['杭州', 'manual'])
  expect(locate).toHaveBeenCalledOnce()
})

test('whoever refuses their position is not asked again, and is located once they allow it in the settings', async () => {
  locate.mockResolvedValueOnce({ status: 'denied' }).mockResolvedValue(at({ city: '杭州市' }))
  const { settle } = useMovieCity()
  for (const _ of ['opened', 'back from the question']) expect(await settle(CITIES)).toEqual(BEIJING)
  phone.set('permissions', { locationAuthorized: 'authorized' })
  expect(await settle(CITIES)).toEqual(HANGZHOU)
})
