import { type Component, defineAsyncComponent, defineComponent } from 'vue'
import { reportMissingFiles } from '../missing-files'
import { closeOnBack } from './hooks'

/**
 * A popup whose code is fetched when it is first drawn. When that fails, or the back key is pressed meanwhile, `giveUp`
 * closes it and stops drawing it, so that it can be asked for again.
 */
export function lazyPopup<Popup extends Component>(load: () => Promise<{ default: Popup }>, giveUp: () => void) {
  return defineAsyncComponent<Popup>({
    loader: load,
    delay: 0,
    loadingComponent: defineComponent({
      inheritAttrs: false,
      setup: () => closeOnBack(() => true, giveUp),
      render: () => null,
    }),
    onError(_error, _retry, fail) {
      void reportMissingFiles('加载失败，请检查网络后重试')
      giveUp()
      fail()
    },
  })
}
