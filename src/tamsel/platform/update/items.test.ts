import { expect, it } from 'vitest'
import { carryDownloadedPaths, type UpdateItem } from './items'

it.each([
  [{}, 'old.apk'],
  [{ targetVersionCode: 521 }, undefined],
  [{ packageSha256: 'cd' }, undefined],
])('keeps a finished download only for the very same file: %j', (change, downloadedPath) => {
  const earlier = { packageKey: 'app', targetVersionCode: 520, packageSha256: 'ab', downloadUrl: 'https://a' }
  const found = { ...earlier, ...change } as UpdateItem
  const kept = { ...earlier, downloadedPath: 'old.apk' } as UpdateItem
  expect(carryDownloadedPaths([found], [kept])[0]?.downloadedPath).toBe(downloadedPath)
})
