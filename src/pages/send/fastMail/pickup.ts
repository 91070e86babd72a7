// Couriers go by the clock of China, wherever the phone is.
import { PICKUP_TIME_TYPE } from '@/tamsel/api/express'
import { chinaDay, chinaTimeText, fromChinaTime } from '@/tamsel/helper/date'

/**
 * `PickupMode` is derived from these keys, so a new row also widens that type.
 */
export const PICKUP_MODES = [
  { key: 'fast', title: '急速上门', timeText: '2小时内上门', serviceType: 'two_hour' },
  { key: 'normal', title: '普通寄', timeText: '当日上门', serviceType: 'same_day' },
  { key: 'large', title: '寄大件', timeText: '当日上门', serviceType: 'large_parcel' },
  { key: 'multi', title: '多单寄', timeText: '批量寄·多家可选', serviceType: 'multi_package' },
] as const

export type PickupMode = (typeof PICKUP_MODES)[number]['key']

/**
 * Hours of the day in China, in ascending order. The options keep this order, so the first one
 * offered is the earliest.
 */
const PICKUP_TIME_SLOTS = [
  { start: 9, end: 11 },
  { start: 11, end: 13 },
  { start: 13, end: 15 },
  { start: 15, end: 17 },
  { start: 17, end: 19 },
]

export interface PickupTimeOption {
  /**
   * Written when the option is built. For an appointment, `pickupTimeText` makes it afresh, since
   * "今天" is only right for a day.
   */
  displayText: string
  timeType: number
  /** "2026-03-01 09:00:00"; empty without an appointment. */
  appointStartTime: string
  appointEndTime: string
}

const AS_SOON_AS_POSSIBLE: PickupTimeOption = {
  displayText: '尽快上门（预计2小时内）',
  timeType: PICKUP_TIME_TYPE.AS_SOON_AS_POSSIBLE,
  appointStartTime: '',
  appointEndTime: '',
}

const DAY_MS = 86_400_000
const DAY_NAMES = ['今天', '明天']

type Slot = Pick<PickupTimeOption, 'appointStartTime' | 'appointEndTime'>

/**
 * China has no daylight saving time, so adding 24 hours lands on the next calendar day whatever
 * the hour.
 */
const todayAndTomorrow = (now: number) => [chinaDay(now), chinaDay(now + DAY_MS)] as const

/** "2026-03-01" → "3月1日" */
const dayLabel = (day: string) => day.replace(/^\d+-0?(\d+)-0?(\d+)$/, '$1月$2日')

function slotText({ appointStartTime, appointEndTime }: Slot, now: number) {
  const [day = '', start] = appointStartTime.split(' ')
  // For a day that is neither today nor tomorrow, `indexOf` gives -1, the lookup gives undefined,
  // and the date is shown instead, such as "3月1日".
  const name = DAY_NAMES[todayAndTomorrow(now).indexOf(day)] ?? dayLabel(day)
  // Both slices go by position and rely on the fixed layout: "2026-03-01 11:00:00" gives "11:00".
  return `${name} ${start?.slice(0, 5)}-${appointEndTime.slice(11, 16)}`
}

/** A stored option outlives its own text: what was "明天" is "今天" by now. */
export const pickupTimeText = (option: PickupTimeOption, now: number) =>
  option.appointStartTime ? slotText(option, now) : option.displayText

/**
 * An empty start has not begun, as there is no appointment. The comparison is negated on purpose:
 * a time that parses to NaN is not later than now and so counts as begun, where `<= now` would let
 * it through.
 */
export const hasBegun = ({ appointStartTime }: Pick<Slot, 'appointStartTime'>, now: number) =>
  !!appointStartTime && !(fromChinaTime(appointStartTime) > now)

/**
 * Padded to two digits, so 9 becomes "09:00:00" and the text keeps the width that the slices above
 * expect.
 */
const slotDateTime = (day: string, hour: number) => `${day} ${String(hour).padStart(2, '0')}:00:00`

const appointments = (day: string, slots: typeof PICKUP_TIME_SLOTS, now: number) =>
  slots.map(({ start, end }) => {
    const slot = { appointStartTime: slotDateTime(day, start), appointEndTime: slotDateTime(day, end) }
    return { displayText: slotText(slot, now), timeType: PICKUP_TIME_TYPE.APPOINTMENT, ...slot }
  })

/** A courier needs more than an hour's notice: at 08:00 the slot from nine is gone. */
export function buildPickupTimeOptions(now: number, mode: PickupMode): PickupTimeOption[] {
  const [today, tomorrow] = todayAndTomorrow(now)
  const hour = Number(chinaTimeText(now).slice(11, 13))
  // Minutes are ignored: from 08:00 to 08:59 the hour is 8, so a slot must start after 9 and the
  // first is 11.
  const stillOpen = PICKUP_TIME_SLOTS.filter(({ start }) => start > hour + 1)
  // Tomorrow's slots are added in full, so the list is not empty even late in the evening, when
  // today has none left.
  return [
    ...(mode === 'fast' ? [AS_SOON_AS_POSSIBLE] : []),
    ...appointments(today, stillOpen, now),
    ...appointments(tomorrow, PICKUP_TIME_SLOTS, now),
  ]
}

export const serviceTypeOf = (mode: PickupMode) => PICKUP_MODES.find(({ key }) => key === mode)?.serviceType
