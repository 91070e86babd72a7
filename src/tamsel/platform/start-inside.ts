// The start inside WeChat's browser or a mini program. No other platform loads this module.
import { container } from '@/kit/host/mini-program'
import { currentPage, onAnyPageShow } from '@/kit/pages'
import { platformName } from '@/tamsel/platform/name'
import { useProvider } from '@/tamsel/platform/provider'
import { HOME_PAGE } from '@/tamsel/router/paths'

const WECHAT_HOME_WINDOW = { navigationBarTextStyle: 'white', backgroundColorTop: '#0A1E79' }

/** Alipay's title bar cannot be taken away, only made invisible and open to taps. */
const ALIPAY_WINDOW = {
  titleImage: '',
  gestureBack: 'YES',
  allowsBounceVertical: 'NO',
  transparentTitle: 'always',
  navigationStyle: 'custom',
  titlePenetrate: 'YES',
}

function windowSettings(): Record<string, string> {
  if (platformName() === 'alipayMiniProgram') return ALIPAY_WINDOW
  return currentPage()?.path === HOME_PAGE ? WECHAT_HOME_WINDOW : {}
}

const dressWindow = () => container()?.setWindow(windowSettings())

export function startInside() {
  dressWindow()
  onAnyPageShow(dressWindow)
  return useProvider().load()
}
