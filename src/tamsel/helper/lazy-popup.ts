import { type Component, defineAsyncComponent } from 'vue'
import { toast } from './toast'

/** A popup whose code is fetched when it is first drawn. If that fails, `giveUp` closes it, so it can be asked for again. */
export function lazyPopup<Popup extends Component>(load: () => Promise<{ default: Popup }>, giveUp: () => void) {
  return defineAsyncComponent<Popup>({
    loader: load,
    onError(_error, _retry, fail) {
      toast('加载失败，请检查网络后重试')
      giveUp()
      fail()
    },
  })
}
