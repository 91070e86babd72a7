/*
 * Checks that a save without an answer blocks others for a limited time only, using a simulated
 * phone and faked timers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { storeFile } from '#sandbox/phone/disk'
import { useSimulatedPhone } from '#sandbox/phone/testing'
import { useStandIn } from '#sandbox/testing'
import { saveImageToAlbum } from './album'

const phone = useSimulatedPhone()
const standIn = useStandIn()
const [FIRST, SECOND] = ['_doc/first.png', '_doc/second.png']

beforeEach(() => {
  for (const file of [FIRST, SECOND]) storeFile(file, new Blob([file]))
  phone.script('saveMediaToGallery', { silent: true })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})
afterEach(() => void vi.useRealTimers())

it('a save that the host never answers holds up neither another picture nor a later tap for long', async () => {
  // Only the first call stays silent; later ones are answered.
  phone.script('saveToAlbum', { silent: true, times: 1 })
  void saveImageToAlbum({ filePath: FIRST })
  const other = saveImageToAlbum({ filePath: SECOND })
  await vi.advanceTimersByTimeAsync(9000)
  expect(phone.calls('saveToAlbum')).toHaveLength(1)

  // At 10000 ms the patience ends: the toast appears and the second picture goes ahead.
  await vi.advanceTimersByTimeAsync(1000)
  expect(standIn.toast()).toBe('图片仍在保存，请稍候')
  expect(await other).toBe(true)
  // The stuck save has left the map, so this tap starts anew instead of sharing its promise.
  expect(await saveImageToAlbum({ filePath: FIRST })).toBe(true)
})
