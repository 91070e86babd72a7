import { beforeEach, describe, expect, test, vi } from 'vitest'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { searchActiveManagers } from '@/tamsel/api/energy/store-manager'
import { type LocationFix, locateForeground } from '@/tamsel/platform/location'
import { useUserStore } from '@/tamsel/stores/user'
import { useNearbyManagers } from './use-nearby-managers'
import { createManagerVerifier } from './verification'

vi.mock('@/tamsel/platform/location', () => ({ locateForeground: vi.fn() }))

const NEARBY = '/energy/store-manager/nearby'
const REPORT = '/app/device/report-location'
const SEARCH = '/member/user-profile/store-manager/search'
const location: LocationFix = {
  latitude: 30.274,
  longitude: 120.155,
  accuracy: 30,
  coordinateSystem: 'gcj02',
  locatedAt: new Date().toISOString(),
}

const backend = useStandIn()
const sent = async (path: string) => (await backend.calls(path)).length

beforeEach(async () => {
  await backend.signIn()
  vi.mocked(locateForeground).mockResolvedValue({ status: 'located', location })
})

describe('a match', () => {
  test.each(['cached', 'denied', 'timeout'] as const)('that is %s reports nothing and still asks', async status => {
    vi.mocked(locateForeground).mockResolvedValue({ status, location })
    const nearby = inPage(useNearbyManagers).result
    await backend.settled()
    expect([nearby.status, await sent(REPORT), await sent(NEARBY)]).toEqual([status, 0, 1])
  })

  test('keeps the list when the report or the query fails', async () => {
    const nearby = inPage(useNearbyManagers).result
    await backend.settled()
    for (const path of [REPORT, NEARBY]) {
      await backend.fail(path, { answer: { code: 1030040099, msg: '暂不可用' } })
      await nearby.matchNearbyManagers()
      expect([nearby.status, nearby.managers.length]).toEqual(['failed', 8])
      expect(backend.toast()).toBe(path === NEARBY ? '附近店长匹配失败，请稍后重试' : undefined)
    }
  })

  test('keeps no list of a member who has signed out', async () => {
    const nearby = inPage(useNearbyManagers).result
    await backend.settled()
    useUserStore().logout()
    await backend.settled()
    expect(nearby.managers).toEqual([])
  })

  test('is not begun again by a show in its middle, and sends nothing once its page has gone', async () => {
    const { cover, uncover } = inPage(useNearbyManagers)
    cover()
    uncover()
    inPage(useNearbyManagers).close()
    await backend.settled()
    expect([await sent(REPORT), await sent(NEARBY)]).toEqual([1, 1])
  })
})

describe('the verifier', () => {
  test('shares a search that is under way, and remembers no outcome', async () => {
    const { load } = createManagerVerifier(searchActiveManagers)
    const listed = { userId: '20083', distanceKm: 0.4 }
    const [, second] = await Promise.all([load(listed), load(listed)])
    expect(second).toMatchObject({ status: 'success', manager: { uid: 20083, distanceKm: 0.4, verified: true } })
    expect(await sent(SEARCH)).toBe(1)

    await backend.fail(SEARCH, { status: 500 })
    expect(await load(listed)).toEqual({ status: 'error' })
  })

  test('takes neither a wrong id nor the hit of another manager for a verification', async () => {
    const { load } = createManagerVerifier(searchActiveManagers)
    await backend.fail(SEARCH, { answer: { code: 0, data: [{ uid: 20084 }] } })
    for (const userId of [-1, 'abc', 20083]) expect(await load({ userId })).toEqual({ status: 'inactive' })
    expect(await sent(SEARCH)).toBe(1)
  })
})
