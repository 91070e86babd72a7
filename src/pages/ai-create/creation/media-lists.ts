// The form's lists of pictures, and the dialogue's pairs of a picture and a sound.
import type { CreationForm } from './form'
import type { CreationRules } from './rules'

type Room = Pick<CreationRules, 'slotMode' | 'maxImages'>

export interface DialoguePair {
  image: string
  audio?: string
  duration?: number
}

export const MOST_PAIRS = 3

export const filled = (urls: string[]) => urls.filter(Boolean)

export const roomForImages = ({ maxImages }: Room, images: string[]) => Math.max(0, maxImages - filled(images).length)

const slotsOf = ({ maxImages }: Room, images: string[]) =>
  Array.from({ length: maxImages }, (_, at) => images[at] ?? '')

export const withSlot = (room: Room, images: string[], slot: number, url: string) =>
  slotsOf(room, images).map((held, at) => (at === slot ? url : held))

export function addImages(room: Room, images: string[], urls: string[]) {
  const waiting = filled(urls)
  if (room.slotMode) return slotsOf(room, images).map(held => held || (waiting.shift() ?? ''))
  return [...filled(images), ...waiting].slice(0, room.maxImages)
}

const without = <Item>(items: Item[], position: number) => items.filter((_, at) => at !== position)

/** A slot stays, empty; a free list closes up. */
export const removeImage = (room: Room, images: string[], position: number) =>
  room.slotMode ? withSlot(room, images, position, '') : without(images, position)

/** A draft fills only the single field, which then is the first of the list. */
const listOrSingle = (list: string[], single: string) =>
  filled(list.some(Boolean) ? list : [single]).slice(0, MOST_PAIRS)

export const dialogueImages = (form: CreationForm) => listOrSingle(form.images, form.image)
export const dialogueAudios = (form: CreationForm) => listOrSingle(form.audios, form.audio)

export function setDialogueImages(form: CreationForm, urls: string[]) {
  form.images = filled(urls).slice(0, MOST_PAIRS)
  form.image = form.images[0] ?? ''
}

export function setDialogueAudios(form: CreationForm, urls: string[], durations = form.audioDurations) {
  form.audios = filled(urls).slice(0, MOST_PAIRS)
  form.audioDurations = durations.slice(0, form.audios.length)
  form.audio = form.audios[0] ?? ''
}

export function removeDialoguePair(form: CreationForm, position: number) {
  setDialogueImages(form, without(dialogueImages(form), position))
  setDialogueAudios(form, without(dialogueAudios(form), position), without(form.audioDurations, position))
}

export const dialoguePairs = (form: CreationForm): DialoguePair[] =>
  dialogueImages(form).map((image, at) => ({
    image,
    audio: dialogueAudios(form)[at],
    duration: form.audioDurations[at],
  }))

export const isEveryImagePaired = (form: CreationForm) =>
  dialogueImages(form).length > 0 && dialogueImages(form).length === dialogueAudios(form).length
