import { toast } from '@/tamsel/helper/toast'
import type { pay as launch } from './launcher'

export type { PayOutcome } from './launcher'

/** Pays a pay order through a channel. The launcher's code loads with the first payment. */
export const pay: typeof launch = (...attempt) =>
  import('./launcher').then(
    launcher => launcher.pay(...attempt),
    error => {
      console.error('[pay] The launcher did not load', error)
      toast('发起支付失败，请稍后重试')
      return 'stopped'
    },
  )
