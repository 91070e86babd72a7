import { isCancellation } from '@/kit/error'
import { showModal } from '@/kit/messages'
import { scanCode } from '@/kit/scanner'
import { copyText } from '@/tamsel/helper/copy'
import { toastError } from '@/tamsel/helper/toast'
import { openPage } from '@/tamsel/router'

const SHORTEST_LINK = 10

export function isScannedLink(text: string) {
  const trimmed = text.trim()
  return /^(https?|ftp):\/\//.test(trimmed) && trimmed.length >= SHORTEST_LINK
}

const visit = (link: string) => openPage('/pages/public/webview', { url: link })

const copy = (text: string) => copyText(text, '已复制到剪贴板', '复制失败，请重试')

async function offer(content: string) {
  const [confirmText, act] = isScannedLink(content) ? ['访问', visit] : ['复制', copy]
  const { confirm } = await showModal({ title: '扫描结果', content, confirmText, cancelText: '取消' })
  if (confirm) await act(content)
}

function reportFailedScan(error: unknown) {
  console.error('[Scan] No code was read', error)
  toastError(isCancellation(error) ? '操作已取消' : '扫码失败')
}

/** Reads a code and shows what it says; a link can then be visited, any other text copied. */
export const scanAndOffer = () => scanCode().then(offer, reportFailedScan)
