import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createAudioPlayer } from './audio'

const [BELL, RAIN] = ['https://sounds.example/bell.mp3', 'https://sounds.example/rain.mp3']

/** The elements that were told to play, with the sound that each had then. */
let played: { element: HTMLMediaElement; src: string }[]
let isRefused: boolean

// By hand and not as a spy: a spy handles the rejections that it hands out, and one left unhandled must fail the run.
function Speaker() {
  const element = document.createElement('audio')
  async function play() {
    played.push({ element, src: element.src })
    if (isRefused) throw new DOMException('No tap yet', 'NotAllowedError')
  }
  return Object.assign(element, { play, load() {} })
}

beforeEach(() => {
  played = []
  isRefused = false
  vi.stubGlobal('Audio', Speaker)
})
afterEach(() => vi.unstubAllGlobals())

test('a refused autoplay is no error, and the sound plays at the next try', async () => {
  const onError = vi.fn()
  isRefused = true
  const player = createAudioPlayer({ src: RAIN, loop: true, autoplay: true, onError })
  await new Promise(resolve => setTimeout(resolve))
  isRefused = false
  player.play()
  expect(played).toMatchObject([{ src: RAIN }, { src: RAIN, element: { loop: true } }])
  expect(onError).not.toHaveBeenCalled()
})

test('a broken file is reported', () => {
  const onError = vi.fn()
  createAudioPlayer({ onError }).play(BELL)
  played[0]?.element.dispatchEvent(new Event('error'))
  expect(onError).toHaveBeenCalledOnce()
})

test('one sound takes the place of another, and after the release none plays', () => {
  const player = createAudioPlayer()
  player.play(BELL)
  player.play(RAIN)
  player.release()
  player.play(BELL)
  expect(played.map(({ src }) => src)).toEqual([BELL, RAIN])
  expect(played.map(({ element }) => element.src)).toEqual(['', ''])
})
