// The host's scanning screen. What the camera would see is typed in.

import type { HostScanner, ScanAnswer } from '@/kit/scanner/types'
import { provideHostObject } from '../host'
import { HOSTED } from '../platform'
import { answerLater } from '../script'
import { element, presentSheet } from '../sheet'

async function askForCode(): Promise<ScanAnswer> {
  const field = element('input', 'padding: 12px; border-radius: 10px; background: #fff; color: #000')
  Object.assign(field, { value: 'https://m.voltara.example/topic/orchard', ariaLabel: '码的内容' })
  const choices = { 扫到了: '', 识别失败: 'unreadable', 取消: 'cancel' }
  const reason = await presentSheet({ title: '扫一扫', text: '镜头前的码写着：', content: field, choices })
  return reason ? { ok: false, reason } : { ok: true, text: field.value }
}

provideHostObject<HostScanner>(
  'VoltaraScanner',
  {
    scan: (options, reply) => answerLater('scanCode', options, reply, askForCode),
  },
  HOSTED,
)
