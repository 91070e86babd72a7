import { readFile } from 'node:fs/promises'
import type { Locator } from '@playwright/test'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

/** What another phone reads when it scans this part of the screen. */
export async function scan(shown: Locator) {
  const { buffer } = await readFile('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')
  prepareZXingModule({ overrides: { wasmBinary: buffer } })
  const [code] = await readBarcodes(await shown.screenshot())
  return code?.text ?? ''
}
