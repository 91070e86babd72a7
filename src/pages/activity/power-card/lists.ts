import { isDateText, type TimeValue, timeFormat } from '@/tamsel/helper/date'

/** The lists of cards and managers have no second page. */
export const WHOLE_LIST = { pageNo: 1, pageSize: 200 }

/** A date text is no time here, and gives "--". */
export const minuteText = (time: TimeValue) => (!isDateText(time) && timeFormat(time, 'yyyy-mm-dd hh:MM')) || '--'
