/*
 * Loads the running list for the facility type named in the page query and turns a tap on a
 * candidate into an activation request, a jump to another page or a toast. A tap enters through
 * activateFacilityCandidate, which reaches activateOneMore only by way of submit, so isActivating
 * belongs to that same wrapped action.
 */
import { computed } from 'vue'
import { usePage, usePageQuery } from '@/kit/pages'
import { type FacilityCandidate, getRunningList } from '@/tamsel/api/energy/facility'
import { isOver } from '@/tamsel/composables/send-once'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { toast } from '@/tamsel/helper/toast'
import { isSuccess, unwrap } from '@/tamsel/request'
import { go } from '@/tamsel/router'
import { activateOnce } from './activate-once'
import { COLLECTION_PAGE, ELECTRICITY_PAGE, inputAssetPage, wordsOf } from './activation'

const SHORTAGE = /不足|缺少|不够/

type DetailQuery = Record<'facilityTypeCode' | 'facilityTypeName' | 'activationType', string>

export function useFacilityDetail() {
  const page = usePage()
  const { facilityTypeCode: code = '', facilityTypeName, activationType = 'compute' } = usePageQuery<DetailQuery>()

  // An empty code is sent as undefined, and an answer without data becomes an empty object.
  const list = useLoad(async () => (await unwrap(getRunningList({ facilityTypeCode: code || undefined }))) ?? {}, {
    member: true,
    refusal: 'failed',
  })
  // The loaded name wins over the one in the query; an empty string falls through as well.
  const name = computed(() => list.data?.facilityTypeName || facilityTypeName || '算力中心')

  async function activateOneMore() {
    const answer = await activateOnce(code)
    if (isSuccess(answer)) toast(`${name.value}激活申请已提交`)
    // Navigation happens only while this page is still on top, so a late answer cannot pull the
    // user away from another one.
    if (isOver(answer)) await list.reload()
    else if (answer && page.isTop && SHORTAGE.test(wordsOf(answer))) go(inputAssetPage(activationType))
    return answer
  }

  const { run: submit, busy: isActivating } = useAction(activateOneMore, { isDone: isOver })

  async function activateFacilityCandidate({ canActivate, activationAction, inputAssetType }: FacilityCandidate) {
    if (canActivate && activationAction === 'ACTIVATE') {
      if (code) await submit()
      else toast('设施类型尚未加载')
    } else if (activationAction === 'ACQUIRE_INPUT_ASSET') {
      go(inputAssetType === 'ELECTRICITY' ? ELECTRICITY_PAGE : COLLECTION_PAGE)
    } else {
      toast(activationAction === 'WAIT_AUTO_ACTIVATION' ? '条件已完成，请等待系统自动激活' : '请先完成激活条件')
    }
  }

  return { code, name, list, isActivating, activateFacilityCandidate }
}
