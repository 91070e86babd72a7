// The addresses that a user keeps in WeChat: through its mini program's container, or its browser.
import { KitError } from '../error'
import { hostObject } from '.'
import { container, type WechatAddress } from './mini-program'
import type { WechatBridge } from './payment'

interface Choice {
  /** "chooseAddress:ok", "edit_address:cancel" */
  message?: string
  address: WechatAddress
}

function askWechat(end: (choice: Choice) => void) {
  const [miniProgram, bridge] = [container(), hostObject<WechatBridge>('WeixinJSBridge')]
  if (miniProgram?.chooseAddress)
    return miniProgram.chooseAddress(({ errMsg, ...address }) => end({ message: errMsg, address }))
  if (!bridge) return end({ address: {} })
  bridge.invoke('editAddress', {}, answer =>
    end({
      message: answer.err_msg,
      address: {
        name: answer.userName,
        mobile: answer.telNumber,
        province: answer.proviceFirstStageName,
        city: answer.addressCitySecondStageName,
        district: answer.addressCountiesThirdStageName,
        detail: answer.addressDetailInfo,
      },
    }),
  )
}

/** Nothing when the user chose none. It rejects where WeChat does not let the page ask. */
export async function chooseWechatAddress() {
  const { message = 'no address book', address } = await new Promise<Choice>(askWechat)
  if (message.endsWith(':ok')) return address
  if (message.endsWith('cancel')) return undefined
  throw new KitError('chooseAddress', message)
}
