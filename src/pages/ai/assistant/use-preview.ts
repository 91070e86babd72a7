/*
 * Routes an attachment or a task result to the viewer for its kind: video through shared reactive
 * state, audio through one player, and everything else through the picture preview.
 */
import { onScopeDispose, reactive } from 'vue'
import { previewPictures } from '@/biz/studio/work-list'
import { type AudioPlayer, createAudioPlayer } from '@/kit/audio'
import { toast } from '@/tamsel/helper/toast'
import { cdn } from '@/tamsel/router/url'
import { type ChatAttachment, isImageAttachment } from './attachments'
import type { AssistantMessage } from './messages'

/** Shows or plays what a message carries. `video` is for the page's `b-preview-video`. */
export function usePreview() {
  const video = reactive({ src: '', isOpen: false })
  let player: AudioPlayer | undefined

  const showVideo = (src: string) => void Object.assign(video, { src, isOpen: true })

  function playAudio(url: string) {
    // Made at the first audio and reused after that, so a page that plays none never creates a
    // player.
    player ??= createAudioPlayer({ onError: () => toast('音频播放失败') })
    player.play(cdn(url))
    toast('正在试听音频')
  }

  /** A picture can be swiped to those `among` which it stands. */
  function previewAttachment({ type, url }: ChatAttachment, among: ChatAttachment[] = []) {
    if (type === 'video') return showVideo(url)
    if (type === 'audio') return playAudio(url)
    // Other kinds are left out before the index is taken: for picture A, an audio and picture B,
    // tapping B opens at 1 of [A, B].
    const urls = among.filter(isImageAttachment).map(picture => picture.url)
    if (urls.includes(url)) previewPictures(urls, urls.indexOf(url))
    else previewPictures([url])
  }

  function previewTaskResult({ resultVideo, resultImages = [] }: AssistantMessage) {
    // A video wins when a result has both.
    if (resultVideo) showVideo(resultVideo)
    else previewPictures(resultImages)
  }

  onScopeDispose(() => player?.release())

  return { video, previewAttachment, previewTaskResult }
}
