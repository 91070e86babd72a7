import { onScopeDispose, type Ref } from 'vue'
import { isWebAddress, localAddress } from './address'

/** A framed page may run and send forms, but never steer the app's own window. */
const PERMISSIONS = 'allow-scripts allow-forms allow-modals allow-popups'

/** The attributes of a frame for this address; nothing when it is not http or https. */
export function frameFor(url: string) {
  if (!isWebAddress(url)) return undefined
  const src = localAddress(url)
  // A foreign page keeps its origin, for its cookies. One from the app's origin could reach the session with it.
  const isForeign = new URL(src).origin !== location.origin
  return { sandbox: isForeign ? `${PERMISSIONS} allow-same-origin` : PERMISSIONS, src }
}

/** Hears what the page in this frame posts, and no other window, for as long as the calling component lives. */
export function onFrameMessage(frame: Readonly<Ref<HTMLIFrameElement | null>>, listener: (data: unknown) => void) {
  function hear({ source, data }: MessageEvent) {
    if (source && source === frame.value?.contentWindow) listener(data)
  }
  window.addEventListener('message', hear)
  onScopeDispose(() => window.removeEventListener('message', hear))
}

/** A frame's steps lie in the window's own history, so while it has made any, a step back is the frame's. */
export const stepBackInFrame = () => history.back()
