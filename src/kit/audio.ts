import { localAddress } from './address'

export interface AudioOptions {
  src?: string
  loop?: boolean
  /** Plays `src` at once. A browser may refuse that before the user's first tap, which is no error. */
  autoplay?: boolean
  /** The sound could not be loaded or decoded. */
  onError?(): void
}

export type AudioPlayer = ReturnType<typeof createAudioPlayer>

/** Plays one sound at a time, unseen. Its owner releases it; after that it is silent for good. */
export function createAudioPlayer({ src = '', loop = false, autoplay = false, onError }: AudioOptions = {}) {
  const audio = Object.assign(new Audio(), { loop, onerror: () => onError?.() })
  let sound = src
  let isReleased = false

  /** From the beginning: the sound that is given, else the last one. */
  function play(url = sound) {
    if (isReleased) return
    sound = url
    audio.src = localAddress(url)
    // A broken file raises the element's own error. What else is refused is an autoplay, or a play that was overtaken.
    audio.play().catch(() => {})
  }

  /** Also ends the download, so that a sound nobody waits for cannot fail. */
  function stop() {
    audio.removeAttribute('src')
    audio.load()
  }

  function release() {
    isReleased = true
    stop()
  }

  if (autoplay && src) play()
  return { play, stop, release }
}

let sounding: HTMLAudioElement | undefined

/** For a player with controls that begins to sound: the one before it stops. */
export function soundAlone(audio: HTMLAudioElement) {
  if (sounding !== audio) sounding?.pause()
  sounding = audio
}
