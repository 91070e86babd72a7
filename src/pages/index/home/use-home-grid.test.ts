import { expect, test } from 'vitest'
import { useStandIn } from '#sandbox/testing'
import { useHomeGrid } from './use-home-grid'

const ENTRIES = '/app/entry-configs'

const backend = useStandIn()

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
