import { copyText } from './copy'
import { timeFormat } from './date'
import { truncate, truncateTail } from './text'
import { toast } from './toast'

export const $helper = { toast, timeFormat, copyText, truncate, truncateTail }
