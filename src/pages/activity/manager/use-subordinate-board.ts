/*
 * Keeps the state of a panel that lists the managers of one lower level and proposes a new one.
 * `open` picks the level and resets the rest; a search then replaces the center's members, while
 * adding goes through `startAdding`, the candidate lookup and `submitManagerAuthorization`. These
 * calls need the backend's id for the level, which `levelId` finds in the list of grantable
 * levels.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { applyAuthorization, getGrantableLevels, type ManagerAuthorization } from '@/tamsel/api/energy/store-manager'
import { useAction } from '@/tamsel/composables/use-action'
import { latestOnly } from '@/tamsel/helper/async'
import { toast } from '@/tamsel/helper/toast'
import { answerOf, messageOf, succeeds } from '@/tamsel/request'
import { useUserLookup } from '../lookup/use-user-lookup'
import { answeredRows, getAcceptedManagers, type ManagerCenter } from './center'
import { grantableLevelIdOf, type SubLevel, subLevelName } from './levels'
import { asCandidate } from './subordinates'

export const LIST_FAILED = '店长列表查询失败'

/** The managers of one lower level, and the proposal of another. */
export function useSubordinateBoard(center: () => ManagerCenter, onProposed: () => unknown) {
  const isOpen = ref(false)
  const isAdding = ref(false)
  const level = ref<SubLevel>(2)
  const filter = ref('')
  // Undefined means that no search has answered yet, so `members` shows the center's. An empty
  // list is an answer too, and stays on screen as nobody found.
  const results = shallowRef<ManagerAuthorization[]>()
  const grantable = shallowRef(center().grantable)
  const candidate = useUserLookup({ prompt: '请输入用户UID', refine: asCandidate })
  const searches = latestOnly()

  const members = computed(
    () => results.value ?? center().subordinates.find(each => each.level === level.value)?.members,
  )

  function open(subLevel: SubLevel) {
    // Without this, a search begun on the former level could still put its managers under the new
    // one.
    searches.cancel()
    candidate.reset()
    level.value = subLevel
    filter.value = ''
    results.value = undefined
    isAdding.value = false
    isOpen.value = true
  }

  /** The level's id, else the complaint. A call that has failed has said so itself, and proves nothing about the level. */
  async function levelId(complaint: string, { mayBeKept = false } = {}) {
    // A search is content with the list it has, unless that is empty. A proposal asks the backend
    // again, since a level may have closed since the page loaded.
    if (!mayBeKept || grantable.value.length === 0) {
      const answer = await answerOf(getGrantableLevels())
      if (!answer) return undefined
      // An answer without rows empties the list, so the lookup below finds no id and the complaint
      // is shown.
      grantable.value = answeredRows(answer) ?? []
    }
    const id = grantableLevelIdOf(level.value, grantable.value)
    if (id === undefined) toast(complaint)
    return id
  }

  const idToGrant = () => levelId(`当前不可添加${subLevelName(level.value)}`)

  const { run: loadLevelManagers, busy: isLoading } = useAction(async () => {
    const userId = filter.value.trim()
    // An empty filter passes and lists the whole level. '0' and '007' are refused, as the first
    // digit must not be zero.
    if (userId && !/^[1-9]\d*$/.test(userId)) return toast('用户编号必须大于0')
    // Begun after the check, so refused input does not outdate an earlier search.
    const isLatest = searches.begin()
    const targetLevelId = await levelId('未找到对应店长等级', { mayBeKept: true })
    if (targetLevelId === undefined) return
    // Spreading an empty string adds no field, so without a filter the request carries no userId.
    const answer = await answerOf(getAcceptedManagers({ targetLevelId, ...(userId && { userId }) }))
    const found = answeredRows(answer)
    if (!found) toast(messageOf(answer, LIST_FAILED))
    else if (isLatest()) results.value = found
  })

  const { run: startAdding } = useAction(async () => {
    if ((await idToGrant()) === undefined) return
    candidate.reset()
    isAdding.value = true
  })

  const { run: submitManagerAuthorization, busy: isSubmitting } = useAction(async () => {
    const granteeUserId = candidate.user?.userId
    if (!granteeUserId) return
    // Asked again although `startAdding` did so: time has passed while the candidate was looked
    // up.
    const targetLevelId = await idToGrant()
    if (targetLevelId === undefined) return
    // The reviewer reads the remark, and counts levels as the backend does.
    const remark = `添加为${level.value}级店长`
    // On failure the form stays open with its candidate, so the member can simply submit again.
    if (!(await succeeds(applyAuthorization({ granteeUserId, targetLevelId, remark })))) return
    toast('添加申请已提交')
    isAdding.value = false
    candidate.reset()
    onProposed()
  })

  // A reloaded center brings a newer list of levels, which replaces the one kept here.
  watch(center, loaded => {
    grantable.value = loaded.grantable
  })

  return reactive({
    isOpen,
    isAdding,
    isLoading,
    isSubmitting,
    level,
    filter,
    members,
    candidate,
    open,
    loadLevelManagers,
    startAdding,
    submitManagerAuthorization,
  })
}
