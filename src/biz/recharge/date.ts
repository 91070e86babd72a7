import { isDateText, type TimeValue, timeFormat } from '@/tamsel/helper/date'

/** To the minute. A date text keeps its own numbers, whatever zone it names; what is no date stays as it is. */
export function formatRechargeDate(value: TimeValue, separator = '-') {
  const text = isDateText(value) ? value.trim().replace('T', ' ') : timeFormat(value, 'yyyy-mm-dd hh:MM')
  const [, date, time] = /^(\d{4}-\d{1,2}-\d{1,2})(?:\s+(\d{1,2}:\d{2}))?/.exec(text) ?? []
  return date ? `${date.replaceAll('-', separator)} ${time ?? ''}`.trim() : text
}
