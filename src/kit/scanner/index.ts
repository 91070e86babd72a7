import { KitError } from '../error'
import { hostObject } from '../host'
import { currentPage, type Page } from '../pages'
import type { HostScanner, ScanAnswer } from './types'

function showScanningScreen(page: Page, answer: (result: ScanAnswer) => void) {
  page.answerScan = result => {
    page.answerScan = undefined
    answer(result)
  }
}

function scan(answer: (result: ScanAnswer) => void) {
  const host = hostObject<HostScanner>('VoltaraScanner')
  const page = currentPage()
  if (host) host.scan({ kinds: ['qrCode', 'barCode'], onlyFromCamera: false }, answer)
  else if (page) showScanningScreen(page, answer)
  else answer({ ok: false, reason: 'no page' })
}

/** The text of a QR code or bar code, from the camera or a picture. Without a host's scanner, the page shows ours. */
export async function scanCode() {
  const answer = await new Promise<ScanAnswer>(scan)
  if (!answer.ok) throw new KitError('scanCode', answer.reason)
  return answer.text
}
