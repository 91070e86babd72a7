/*
 * Holds the state of the team page: totals, two levels with a paged list each, a shared search
 * filter and the detail card of a member. The tab picks the level that showing, searching and
 * scrolling act on; the other loads when its turn comes. Each level remembers whether it has been
 * asked since the latest search, which decides between keeping its rows and loading anew.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { whileLoading } from '@/kit/messages'
import { onReachBottom, onShow } from '@/kit/pages'
import {
  FANS_TYPE,
  type FansType,
  getDetail,
  getTeamPage,
  getTeamStatistics,
  type TeamMember,
} from '@/tamsel/api/member/fans'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { usePagedList } from '@/tamsel/composables/use-paged-list'
import { useVisit } from '@/tamsel/composables/use-visit'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, isSuccess, messageOf, type PageQuery, unwrap } from '@/tamsel/request'
import type { MemberCard } from './member-card'
import { teamMemberCard } from './team-member'

const PAGE_SIZE = 20
const OWN_RECORDS = { member: true, refusal: 'failed' } as const

const idOf = ({ userId, id }: TeamMember) => userId || id

/** One level of the team, with a list of its own. */
function useLevel(fansType: FansType, filter: () => string) {
  /** Whether the list has been asked for since the latest search. */
  let isCurrent = false

  // Gives the list an endless total while pages remain and 0 on the last: of three pages, the
  // first two give infinity. An answer without data is thrown as a failure, so it does not pass
  // for an empty team.
  async function fetchPage(page: PageQuery) {
    // Set before the wait, so switching tabs during a request does not send a second one.
    isCurrent = true
    const team = await unwrap(getTeamPage({ fansType, fansUserId: filter() || undefined, ...page }))
    if (!team) throw new Error()
    // The backend's count of pages ends the list.
    return { records: team.records, total: page.pageNo < (team.pages ?? 1) ? Number.POSITIVE_INFINITY : 0 }
  }

  // The list's own handling of the bottom is off, because two lists share the page and only the
  // visible one may load more.
  const options = { ...OWN_RECORDS, on: 'demand', pageSize: PAGE_SIZE, key: idOf, reachBottom: false } as const
  const list = usePagedList(fetchPage, options)

  function outdate() {
    isCurrent = false
  }

  async function show() {
    if (!isCurrent || list.status === 'failed') await list.reload({ clear: true })
  }

  // On return to the page a list that is current is refreshed, whereas `show` would leave it as it
  // is; an outdated one is cleared and reloaded.
  const showAgain = () => (isCurrent || list.status === 'signedOut' ? list.refresh() : show())

  return { list, show, showAgain, outdate }
}

export function useTeam() {
  const tab = ref(0)
  const searchText = ref('')
  const card = shallowRef<MemberCard>()
  let filter = ''

  // Before the lists are made: they load anew for the next member, and must not take this one's filter along.
  const visit = useVisit(() => {
    filter = ''
    searchText.value = ''
    card.value = undefined
  })

  const statistics = useLoad(() => unwrap(getTeamStatistics()), OWN_RECORDS)
  const direct = useLevel(FANS_TYPE.DIRECT, () => filter)
  const indirect = useLevel(FANS_TYPE.INDIRECT, () => filter)
  const level = () => (tab.value === 0 ? direct : indirect)
  const list = computed(() => level().list)

  async function search() {
    const text = searchText.value.trim()
    if (text && !/^[1-9]\d*$/.test(text)) return toast('粉丝用户编号必须大于0')
    // The filter has to change before `show`, since `fetchPage` reads it at the moment of the
    // request.
    filter = text
    direct.outdate()
    indirect.outdate()
    await level().show()
  }

  const { run: openMember } = useAction(async (row: TeamMember) => {
    const id = idOf(row)
    if (!id) return toast('缺少用户ID')
    // Taken before the request, so an answer that comes after the visit has ended opens no card
    // and shows no toast.
    const isHere = visit()
    const answer = await whileLoading('加载中', () => answerOf(getDetail(id)))
    if (!isHere()) return
    // Fields of the detail win over those of the tapped row, which fill in what the detail leaves
    // out.
    if (isSuccess(answer) && answer.data) card.value = teamMemberCard({ ...row, ...answer.data })
    else toast(messageOf(answer, '会员详情加载失败'))
  })

  onShow(() => level().showAgain())
  watch(tab, () => level().show())
  // After a failure the bottom loads the list from the start; otherwise it asks for the next page.
  onReachBottom(() => (list.value.status === 'failed' ? level().show() : list.value.loadMore()))
  // When the line was down for both, the list's retry serves the totals too.
  watch(
    () => list.value.status,
    (_, former) => former === 'failed' && statistics.status === 'failed' && statistics.reload(),
  )

  return { statistics, tab, list, searchText, search, card, openMember }
}
