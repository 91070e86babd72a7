import { BarcodeDetector, prepareZXingModule } from 'barcode-detector/ponyfill'
import decoderUrl from 'zxing-wasm/reader/zxing_reader.wasm?url'

// Left alone, the library fetches its decoder from a foreign host.
prepareZXingModule({ overrides: { locateFile: () => decoderUrl } })

const detector = new BarcodeDetector({ formats: ['qr_code', 'linear_codes'] })

/** The text of the first code in a picture or a camera frame; nothing when it holds none. */
export async function readCode(source: Blob | HTMLVideoElement) {
  const [code] = await detector.detect(source)
  return code?.rawValue
}
