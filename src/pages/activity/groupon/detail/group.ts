import { getSpuDetail } from '@/tamsel/api/product/spu'
import {
  COMBINATION_RECORD_STATUS,
  type CombinationRecord,
  type CombinationRecordDetail,
  getCombinationActivity,
} from '@/tamsel/api/promotion/combination'
import { fenToYuan } from '@/tamsel/helper/money'
import { withGroupPrices } from '@/tamsel/mall/activity-goods'
import { getShareInfo } from '@/tamsel/platform/share'
import { SHARE_PAGE } from '@/tamsel/platform/spm'
import { unwrap } from '@/tamsel/request'
import { absoluteMediaUrl } from '@/tamsel/router/url'

export type GroupAction = 'order' | 'create' | 'invite' | 'join'

interface GroupView {
  mood: 'open' | 'succeeded' | 'missed'
  /** Absent while the group is open: its line counts the places and the time. */
  text?: string
  label: string
  /** Absent for a button that is off. */
  action?: GroupAction
}

/** What a group says to its members and to onlookers. `hasExpired` is by the phone's clock, ahead of the backend's word. */
export function groupView(status: number, isMember: boolean, hasExpired: boolean): GroupView | undefined {
  const toOrder = { label: '查看订单', action: 'order' } as const
  const startAnew = { mood: 'missed', label: '我要开团', action: 'create' } as const

  switch (status) {
    case COMBINATION_RECORD_STATUS.SUCCEEDED:
      return isMember
        ? { mood: 'succeeded', text: '恭喜您~拼团成功', ...toOrder }
        : { text: '抱歉~该团已满员', ...startAnew }
    case COMBINATION_RECORD_STATUS.FAILED:
      return isMember
        ? { mood: 'missed', text: '拼团超时,已自动退款', ...toOrder }
        : { text: '该团已解散', ...startAnew }
    case COMBINATION_RECORD_STATUS.RUNNING:
      if (hasExpired)
        return { mood: 'missed', text: '拼团已结束,请关注下次活动', ...(isMember ? toOrder : { label: '去参团' }) }
      return isMember
        ? { mood: 'open', label: '邀请好友来拼团', action: 'invite' }
        : { mood: 'open', label: '立即参团', action: 'join' }
    default:
      return undefined
  }
}

export const freePlaces = ({ userSize, userCount }: CombinationRecord) => Math.max(0, userSize - userCount)

/** What can be bought from a group's page. Here the goods' own price counts among the group prices. */
export async function readOffer({ activityId }: CombinationRecord) {
  const activity = await unwrap(getCombinationActivity(activityId))
  const own = activity && (await unwrap(getSpuDetail(activity.spuId)))
  if (!own) return undefined
  const goods = withGroupPrices(own, activity)
  return { activity, goods: { ...goods, price: Math.min(goods.price, own.price) } }
}

export function groupShareInfo({ headRecord: head, goods }: CombinationRecordDetail) {
  const face = { title: head.spuName, image: absoluteMediaUrl(head.picUrl) }
  return getShareInfo(
    { ...face, desc: goods?.subtitle, params: { page: SHARE_PAGE.GROUPON_JOIN.code, query: head.id } },
    { ...face, type: 'groupon', price: fenToYuan(head.combinationPrice), grouponNum: head.userSize },
  )
}
