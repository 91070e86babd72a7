import { computed, ref, shallowRef } from 'vue'
import { navigateTo } from '@/kit/pages'
import { getAccountList } from '@/tamsel/api/energy/asset'
import { type CollectorMembership, getLevelList, getMy, open, upgrade } from '@/tamsel/api/energy/collector'
import type { Decimal } from '@/tamsel/api/values'
import { onSignOut } from '@/tamsel/composables/on-sign-out'
import { useAction } from '@/tamsel/composables/use-action'
import { type Load, useLoad } from '@/tamsel/composables/use-load'
import { sameId } from '@/tamsel/helper/id'
import { rowsOf } from '@/tamsel/helper/list'
import { toast } from '@/tamsel/helper/toast'
import { dataOf, isSuccess, quietly, unwrap } from '@/tamsel/request'
import { changeMembership } from './change-membership'
import { availableBalanceOf, isFull, isJoinable, planJoin, relateCollectorLevel, type ThemedLevel } from './levels'
import { MEMBERSHIP_PAGE } from './paths'
import { resolveCollectorTheme } from './theme'

const WAYS_IN = {
  open: { call: open, done: '参与成功' },
  upgrade: { call: upgrade, done: '晋级成功，冻结期已重新计算' },
}

interface CollectorOffer {
  levels: ThemedLevel[]
  membership: CollectorMembership | null
  balance?: Decimal
}

/** A balance that cannot be read stays as it was `before`. */
async function loadCollectorLevels(before?: CollectorOffer): Promise<CollectorOffer> {
  const [levels, membership, accounts] = await Promise.all([
    unwrap(getLevelList()),
    unwrap(getMy()),
    dataOf(getAccountList()),
  ])
  return {
    levels: rowsOf(levels).map((level): ThemedLevel => ({ ...level, theme: resolveCollectorTheme(level) })),
    membership,
    balance: accounts ? availableBalanceOf(rowsOf(accounts)) : before?.balance,
  }
}

/** The levels, and joining the one that `levelId` names. */
export function useCollectorLevels(levelId: () => string) {
  const isDialogOpen = ref(false)
  const isAgreed = ref(false)
  /** After a join, what was loaded is out of date until the next load. */
  const hasJoined = ref(false)
  const selected = shallowRef<ThemedLevel>()

  const offer: Load<CollectorOffer> = useLoad(() => loadCollectorLevels(offer.data), {
    member: true,
    onLoaded() {
      hasJoined.value = false
    },
  })
  const { run: confirm, busy: isSubmitting } = useAction(confirmCollectorJoin)

  const shownLevel = computed(() =>
    hasJoined.value ? undefined : offer.data?.levels.find(level => sameId(level.id, levelId())),
  )
  const plan = computed(
    () => selected.value && planJoin(shownLevel.value ?? selected.value, offer.data?.membership, offer.data?.balance),
  )

  const relationTo = (level: ThemedLevel) => relateCollectorLevel(offer.data?.membership, level)

  function openDialog(level: ThemedLevel) {
    if (isFull(level)) return toast('该等级今日名额已满')
    if (!isJoinable(relationTo(level))) return
    selected.value = level
    isAgreed.value = false
    isDialogOpen.value = true
  }

  function closeDialog() {
    isDialogOpen.value = false
  }

  async function showMembership() {
    try {
      await navigateTo(MEMBERSHIP_PAGE)
    } catch {
      await offer.reload()
      toast('操作已成功，请通过“我的收藏家”查看')
    }
  }

  async function confirmCollectorJoin() {
    if (!isAgreed.value || !plan.value?.isAffordable) return
    const { relation, level } = plan.value
    if (!isJoinable(relation)) return
    const { call, done } = WAYS_IN[relation]
    const answer = await changeMembership(`collector-${relation}:${level.id}`, idempotencyKey =>
      call({ targetLevelVersionId: level.id, idempotencyKey }),
    )
    if (!isSuccess(answer)) {
      // The member may hold the level all the same, by an attempt whose answer was lost.
      await quietly(() => offer.reload())
      if (answer === null || !isJoinable(relationTo(level))) closeDialog()
      return
    }
    toast(done)
    await showMembership()
    closeDialog()
    hasJoined.value = true
  }

  onSignOut(closeDialog)

  return { offer, shownLevel, relationTo, plan, isDialogOpen, isAgreed, isSubmitting, openDialog, closeDialog, confirm }
}
