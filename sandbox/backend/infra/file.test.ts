// @vitest-environment node
import { expect, it } from 'vitest'
import { backend } from '../core/server'

/**
 * Bytes such as 255 are not valid UTF-8, so the comparison would fail if the picture were handled
 * as text on its way.
 */
const PICTURE = new Uint8Array([137, 80, 78, 71, 0, 255])

async function upload(token: string) {
  const body = new FormData()
  body.append('file', new File([PICTURE], 'upload.png', { type: 'image/png' }))
  // No content type is set, because the request derives it from the form data together with the
  // multipart boundary.
  const init = { method: 'POST', body, headers: { Authorization: `Bearer ${token}` } }
  return (await backend.request('/__hosts/api.voltara.example/app-api/infra/file/upload', init)).json()
}

it('serves an uploaded picture back from the address it answered', async () => {
  const { accessToken } = await (await backend.request('/__sandbox/openSession', { method: 'POST' })).json()
  const { data: address } = await upload(accessToken)

  // The answered address is rewritten to the backend's own host route, so the picture is fetched
  // in process and not over the network.
  const picture = await backend.request(address.replace('https://', '/__hosts/'))

  expect(picture.headers.get('content-type')).toBe('image/png')
  expect(new Uint8Array(await picture.arrayBuffer())).toEqual(PICTURE)
})

it('takes no upload from a guest', async () => {
  expect(await upload('')).toMatchObject({ code: 401 })
})
