import { takeCoupon } from '@/tamsel/api/promotion/coupon'
import { useTimer } from '@/tamsel/composables/use-timer'
import { toast } from '@/tamsel/helper/toast'
import { succeeds } from '@/tamsel/request'

const RELOAD_MS = 1000

/**
 * Takes a coupon and reloads a moment later. Until then its button still reads "立即领取", but takes no second one. After
 * a refusal or a lost answer `lookAgain` finds out whether there is still one to take.
 */
export function useTakeCoupon(reload: () => unknown, lookAgain: () => unknown) {
  const timer = useTimer()
  const open = new Map<number, 'asked' | 'taken'>()

  async function catchUp() {
    const taken = [...open].filter(([, stage]) => stage === 'taken')
    await reload()
    for (const [templateId] of taken) open.delete(templateId)
  }

  return async (templateId: number) => {
    if (open.has(templateId)) return
    open.set(templateId, 'asked')
    if (!(await succeeds(takeCoupon(templateId)))) {
      open.delete(templateId)
      return void lookAgain()
    }
    open.set(templateId, 'taken')
    toast('领取成功')
    timer.after(RELOAD_MS, catchUp)
  }
}
