// The seats on their way from the seat map to the confirm page.
import { defineEvent } from '@/kit/events'
import { offerStorage, peekStorage, removeStorage, setStorage } from '@/kit/storage'
import type { MovieQuote, MovieSelection, MovieShowKey } from '@/tamsel/api/movie'
import { sameId } from '@/tamsel/helper/id'
import { textOf } from '@/tamsel/helper/text'
import type { Id } from '@/tamsel/request'

const DRAFT_KEY = 'movie:selection-draft'

export const MOST_SEATS = 4

export interface MovieSelectionDraft {
  ownerId: string
  selection: MovieSelection
  /** As it was on the seat map, and then as it was ordered. */
  quote: MovieQuote
  /** Goes with every attempt to order this draft, so that a repeat makes no second order. */
  requestId: string
  /** The phone number of an order that has had no answer. It may have been made, so nothing of it can be changed. */
  orderedFor?: string
}

export function validateMovieSelection(given?: Partial<MovieShowKey> & { seatIds?: Id[] }): MovieSelection {
  const show = {
    cityId: textOf(given?.cityId),
    cinemaId: textOf(given?.cinemaId),
    filmId: textOf(given?.filmId),
    date: textOf(given?.date),
    showId: textOf(given?.showId),
  }
  if (Object.values(show).includes('')) throw new Error('场次信息不完整，请重新选择场次')

  const seatIds = Array.isArray(given?.seatIds) ? given.seatIds.map(textOf) : []
  const areDistinct = !seatIds.includes('') && new Set(seatIds).size === seatIds.length
  if (seatIds.length === 0 || seatIds.length > MOST_SEATS || !areDistinct) throw new Error('请重新选择座位')
  return { ...show, seatIds }
}

export const ownedMovieDraft = (draft: MovieSelectionDraft | '' | undefined, userId: Id | undefined) =>
  draft && sameId(userId, draft.ownerId) ? draft : null

export const readMovieDraft = () => peekStorage<MovieSelectionDraft>(DRAFT_KEY)

export function writeMovieDraft(draft: MovieSelectionDraft) {
  try {
    setStorage(DRAFT_KEY, draft)
  } catch (cause) {
    throw new Error('无法保存所选座位，请检查设备存储', { cause })
  }
}

/** The user may have gone back and chosen other seats since: their draft stays. */
export function updateMovieDraft(draft: MovieSelectionDraft, next: MovieSelectionDraft | undefined) {
  if ((readMovieDraft() || draft).requestId === draft.requestId) offerStorage(DRAFT_KEY, next)
}

export const removeMovieDraft = () => removeStorage(DRAFT_KEY)

/** These seats are the member's own now. The seat map hears of it under the pages that have followed. */
export const SEATS_ORDERED = defineEvent<MovieSelection>('SEATS_ORDERED')
