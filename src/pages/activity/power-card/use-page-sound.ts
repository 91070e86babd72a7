import { onWatcherCleanup, ref, watch } from 'vue'
import { createAudioPlayer } from '@/kit/audio'
import { usePage } from '@/kit/pages'
import { staticUrl } from '@/tamsel/router/url'

/** Loops a sound of the picture host while the page shows. It answers the switch, which is on at first. */
export function usePageSound(path: string) {
  const page = usePage()
  const isOn = ref(true)
  watch(
    () => isOn.value && page.isShown,
    plays => plays && onWatcherCleanup(createAudioPlayer({ src: staticUrl(path), loop: true, autoplay: true }).release),
    { immediate: true },
  )
  return isOn
}
