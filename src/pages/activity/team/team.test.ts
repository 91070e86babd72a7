import { describe, expect, it } from 'vitest'
import { nextTick } from 'vue'
import { inPage } from '#sandbox/in-page'
import { useStandIn } from '#sandbox/testing'
import { useUserStore } from '@/tamsel/stores/user'
import { formatTeamTime, isPendingMember, levelBadgeOf, teamMemberCard } from './team-member'
import { useTeam } from './use-team'

/**
 * Local time, with months counted from 0, so 2 is March. It has no milliseconds, so dividing by
 * 1000 gives whole seconds.
 */
const MOMENT = new Date(2026, 2, 5, 7, 8, 9).getTime()

it.each([
  [MOMENT, '2026-03-05 07:08:09'],
  [String(MOMENT / 1000), '2026-03-05 07:08:09'],
  ['2026-03-05 07:08:09', '2026-03-05 07:08:09'],
  ['2026/03/05 07:08:09', '2026-03-05 07:08:09'],
  [[2026, 3, 5], '2026-03-05 00:00:00'],
  [[], '--'],
  ['昨天', '--'],
  [undefined, '--'],
])('the registration time %j reads %s', (time, text) => {
  expect(formatTeamTime(time)).toBe(text)
})

it.each([
  [' 顶级高级合伙人 ', 'top', '顶级高级合伙人'],
  ['High level', 'high', 'High level'],
  ['普通合伙人', 'normal', '普通合伙人'],
  ['体验官', 'none', '体验官'],
  ['', 'none', '普通会员'],
])('the identity "%s" has the badge %s', (identity, type, name) => {
  expect(levelBadgeOf(identity)).toEqual({ type, name })
})

// The last member lacks the field altogether, which is not the same as being inactive.
it('greys only those of whom the list says that they are not activated', () => {
  expect([{ effectiveType: 0 }, { effectiveType: 1 }, {}].map(isPendingMember)).toEqual([true, false, false])
})

it('counts the active and the waiting apart', () => {
  const { fields } = teamMemberCard({ descendantEffectiveNum: 5, effectiveNum: 9, descendantPendingActivationNum: 3 })
  expect(fields?.slice(-2).map(({ label, value }) => label + value)).toEqual(['有效人数5', '待激活人数3'])
})

describe('the lists', () => {
  const standIn = useStandIn()
  const PAGE = '/member/fans/team-page'

  async function openTeam() {
    await standIn.signIn()
    const { result: team, reachBottom } = inPage(useTeam)
    await nextTick()
    // Reads whichever tab is chosen at the time of the call, after waiting for the requests under
    // way.
    const ids = async () => {
      await standIn.settled()
      return team.list.value.items.map(({ userId }) => userId)
    }
    return { team, ids, reachBottom }
  }

  // Two calls in all: going back to the first tab finds its list already asked for and sends
  // nothing.
  it('load side by side: the second tab does not wait for the first', async () => {
    await standIn.fail(PAGE, { delayMs: 50 })
    const { team, ids } = await openTeam()
    team.tab.value = 1
    expect(await ids()).toContain(20046)
    team.tab.value = 0
    expect(await ids()).toContain(10002)
    expect(await standIn.calls(PAGE)).toHaveLength(2)
  })

  // Member 20047 is on the second level, so the filtered first tab is empty. The other tab was
  // only marked outdated and asks, with the new filter, when it is opened.
  it('drop the answer for an older filter, and take the filter to the other tab', async () => {
    await standIn.fail(PAGE, { delayMs: 50 })
    const { team, ids } = await openTeam()
    team.searchText.value = ' 20047 '
    await team.search()
    expect(await ids()).toEqual([])
    team.tab.value = 1
    expect(await ids()).toEqual([20047])
  })

  // A refused text leaves the former filter and the list untouched, hence the full first page.
  it.each(['0', '0123', '12a'])('are not searched for "%s"', async text => {
    const { team, ids } = await openTeam()
    team.searchText.value = text
    await team.search()
    expect(standIn.toast()).toBe('粉丝用户编号必须大于0')
    expect(await ids()).toHaveLength(20)
  })

  // The failed call gives 0 rows, then three pages give 20, 40 and 45. The last two times at the
  // bottom ask for nothing, which makes four calls.
  it('try a failed first page again at the bottom, and end with the last page', async () => {
    await standIn.fail(PAGE)
    const { ids, reachBottom } = await openTeam()
    for (const count of [0, 20, 40, 45, 45]) {
      expect(await ids()).toHaveLength(count)
      reachBottom()
    }
    expect(await standIn.calls(PAGE)).toHaveLength(4)
  })

  it('open the member who was tapped, unless the reader has left meanwhile', async () => {
    const { team } = await openTeam()
    await team.openMember({ id: 1, userId: 10002 })
    expect(team.card.value?.name).toBe('周小满')
    team.card.value = undefined
    // The logout happens while the detail is on its way, so the answer must not fill the card
    // again.
    const late = team.openMember({ userId: 10002 })
    useUserStore().logout()
    await late
    expect(team.card.value).toBeUndefined()
  })

  it('begin unfiltered for the next member', async () => {
    const { team, ids } = await openTeam()
    team.searchText.value = '10002'
    await team.search()
    await useUserStore().logout()
    await standIn.signIn(10002)
    expect(await ids()).toEqual([20046, 20047, 20048])
  })
})
