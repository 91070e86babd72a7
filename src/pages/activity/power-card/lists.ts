import { timeFormat } from '@/tamsel/helper/date'

/** The lists of cards and managers have no second page. */
export const WHOLE_LIST = { pageNo: 1, pageSize: 200 }

/** Only a count of milliseconds is a time here; a date text gives "--". */
export const minuteText = (ms: unknown) => timeFormat(new Date(Number(ms)), 'yyyy-mm-dd hh:MM') || '--'
