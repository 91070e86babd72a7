import { timeFormat } from '@/tamsel/helper/date'
import { textOf } from '@/tamsel/helper/text'

/** To the minute. A date text keeps its own numbers, whatever zone it names; what is no date stays as it is. */
export function formatRechargeDate(value: unknown, separator = '-') {
  const text = textOf(value || '').replace('T', ' ')
  const written = /^\d+$/.test(text) ? timeFormat(text, 'yyyy-mm-dd hh:MM') : text
  const [, date, time] = /^(\d{4}-\d{1,2}-\d{1,2})(?:\s+(\d{1,2}:\d{2}))?/.exec(written) ?? []
  return date ? `${date.replaceAll('-', separator)} ${time ?? ''}`.trim() : text
}
