import dayjs from 'dayjs'
import { ref, shallowRef, watch } from 'vue'
import {
  currentMonthRange,
  currentWeekRange,
  type getBrokerageUserRankPageByUserCount,
} from '@/tamsel/api/trade/brokerage'
import { useToday } from '@/tamsel/composables/use-clock'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
import { formatDateText } from '@/tamsel/helper/date'
import { unwrap } from '@/tamsel/request'

export const TOP_PLACES = 3

export const PERIOD_TABS = [{ name: '周排行' }, { name: '月排行' }]

function periodOf(tab: number, today: string) {
  const [start, end] = (tab === 0 ? currentWeekRange : currentMonthRange)(dayjs(today).toDate())
  return [formatDateText(start), formatDateText(end)] as const
}

/** A ranking over this week or this month. The period is fixed with the first page, so that all pages share it. */
export function useRanking(getPage: typeof getBrokerageUserRankPageByUserCount) {
  const today = useToday()
  const currentTab = ref(0)
  const times = shallowRef(periodOf(0, today.value))

  const list = usePagedList(
    page => unwrap(getPage({ ...page, 'times[0]': times.value[0], 'times[1]': times.value[1] })),
    { member: true, refusal: 'failed' },
  )

  function restart() {
    times.value = periodOf(currentTab.value, today.value)
    return list.restart()
  }

  // A new week or month may begin under the open page.
  watch(today, day => periodOf(currentTab.value, day)[0] === times.value[0] || restart())

  return { currentTab, times, list, restart }
}
