import { afterEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { useStandIn } from '#sandbox/testing'
import * as pages from '@/kit/pages'
import type { ServiceEntry } from '@/tamsel/platform/service-entry'
import * as router from '@/tamsel/router'
import { LOGIN_PAGE } from '@/tamsel/router/paths'
import { openGridEntry } from './grid-entry'
import { useHomeGrid } from './use-home-grid'

const ENTRIES = '/app/entry-configs'

const backend = useStandIn()

afterEach(() => void vi.restoreAllMocks())

test('a load joins the running one, and a failed one leaves the tiles', async () => {
  const { entries, loadHomeGrid } = useHomeGrid()
  await Promise.all([loadHomeGrid(), loadHomeGrid()])
  expect(await backend.calls(ENTRIES)).toHaveLength(1)

  await backend.fail(ENTRIES, { answer: { code: 1, data: [] } })
  await loadHomeGrid()
  expect(entries.value).toHaveLength(8)
})

test('a web page that talks to the app is opened from the home scene', async () => {
  const action = { type: 'H5', h5Url: 'https://m.voltara.example/day', bridgeEnabled: true }
  await backend.fail(ENTRIES, { answer: { code: 0, data: [{ entryCode: 'DAY', title: '会员日', action }] } })
  const { entries, loadHomeGrid } = useHomeGrid()
  await loadHomeGrid()
  expect(entries.value).toMatchObject([{ sceneCode: 'HOME_GRID' }])
})

test.each([
  ['who waits for the host is led to log in', 'home', [[LOGIN_PAGE]]],
  ['who goes elsewhere meanwhile is not led away', 'search', []],
])('a visitor %s', async (_, path, opened) => {
  const home = { path: 'home', closers: new Set() } as unknown as pages.Page
  const top = shallowRef(home)
  vi.spyOn(pages, 'currentPage').mockImplementation(() => top.value)
  const open = vi.spyOn(router, 'openEntry').mockReturnValue()
  const { entries, loadHomeGrid } = useHomeGrid()
  await loadHomeGrid()

  const opening = openGridEntry(entries.value.find(({ loginRequired }) => loginRequired) as ServiceEntry)
  if (path !== home.path) top.value = { ...home, path }
  await opening
  expect(open.mock.calls).toEqual(opened)
})
