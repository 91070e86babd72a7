import { timeFormat } from './date'
import { truncate, truncateTail } from './text'
import { copyText, toast } from './toast'

export const $helper = { toast, timeFormat, copyText, truncate, truncateTail }
