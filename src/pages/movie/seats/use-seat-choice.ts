/*
 * Holds the state behind the seat map: the hall as last read, the chosen seat ids and one message.
 * Taps and recommendations replace the choice; each new reading of the hall removes from it what
 * can no longer be had. Confirming fetches a price, stores the choice as a draft and opens the
 * confirm page. Orders made on later pages are heard through SEATS_ORDERED, so that the member's
 * own seats are not reported as taken by others.
 */
import { computed, markRaw, reactive, shallowRef } from 'vue'
import { usePage } from '@/kit/pages'
import {
  getMovieSeatMap,
  type MovieSeat,
  type MovieShowKey,
  newMovieRequestId,
  quoteMovieOrder,
} from '@/tamsel/api/movie'
import { useAction } from '@/tamsel/composables/use-action'
import { useLoad } from '@/tamsel/composables/use-load'
import { sameId } from '@/tamsel/helper/id'
import { itemsOf } from '@/tamsel/helper/list'
import { openMoviePage, useMovieLogin } from '../navigation'
import { movieFailureText, readMovieConfig } from '../sales'
import { SEATS_ORDERED, validateMovieSelection, writeMovieDraft } from '../selection'
import { recommendSeats, type SeatChoice, seatLimitOf, stillFree, toggleSeat } from './choice'

export function useSeatChoice({ cityId, cinemaId, filmId, date, showId }: Partial<MovieShowKey>) {
  const showKey = { cityId, cinemaId, filmId, date, showId }
  const page = usePage()
  const { requireMovieLogin, requireMemberId } = useMovieLogin()
  const choice = shallowRef<SeatChoice>({ seatIds: [], message: '' })
  // dropTaken uses ownSeatIds, which is declared below. That works because loadSeatMap is async:
  // its result cannot arrive before this function has run to its end.
  const hall = useLoad(loadSeatMap, { on: 'show', onLoaded: dropTaken })
  /** Ordered since the hall was read. */
  let ownSeatIds: string[] = []

  const seats = computed(() => hall.data?.seats ?? [])
  const limit = computed(() => seatLimitOf(hall.data?.maxSeats))
  const seatIds = computed(() => choice.value.seatIds)
  const message = computed(() => choice.value.message)
  // Chosen ids are text while a seat's id may be a number, hence String. The result follows the
  // order of the map, not of the taps.
  const selected = computed(() => seats.value.filter(seat => seatIds.value.includes(String(seat.id))))

  async function loadSeatMap() {
    // Both are read together, so a failure of either fails the whole reading.
    const [map, config] = await Promise.all([getMovieSeatMap(showKey), readMovieConfig()])
    // Hundreds of seats that never change need no watching.
    return markRaw({ ...map, seats: itemsOf<MovieSeat>(map?.seats), config })
  }

  function change(changed: Partial<SeatChoice>) {
    // The ref is shallow: a new object makes the screen follow, a write into the old one would
    // not.
    choice.value = { ...choice.value, ...changed }
  }

  /** The refusal of an order names the seat already. */
  function dropTaken({ seats }: { seats: MovieSeat[] }): void {
    // A half of a couple seat is dropped as well when its partner has been taken.
    const left = stillFree(seatIds.value, seats)
    // Must be worked out before change() below shortens the choice. A seat missing from the new
    // map leaves the choice but is not named.
    const lost = seats.filter(({ id }) => seatIds.value.includes(String(id)) && !left.includes(String(id)))
    // An order holds all of its seats. Once it has lapsed, somebody else may have taken some.
    const held = stillFree(ownSeatIds, seats).length > 0 ? [] : ownSeatIds
    // What was ordered counts for one reading; later losses are reported as usual.
    ownSeatIds = []
    const names = lost.filter(({ id }) => !held.includes(String(id))).map(({ name }) => name)
    // True also when there is nothing to name, so an existing message stays.
    const isSaid = names.every(name => message.value.includes(name))
    change({ seatIds: left, message: isSaid ? message.value : `${names.join('、')}已不可选，请核对所选座位` })
  }

  const { run: confirmSeats, busy: isSubmitting } = useAction(async () => {
    if (seatIds.value.length === 0) return
    change({ message: '' })
    try {
      // Without a login the choice stays as it is, and no price is asked for.
      if (!(await requireMovieLogin())) return
      const ownerId = await requireMemberId()
      const selection = validateMovieSelection({ ...showKey, seatIds: seatIds.value })
      const quote = await quoteMovieOrder(selection)
      // The user may have left while the price was on its way; then neither a draft nor a page may
      // follow.
      if (!page.isTop) return
      // The draft must be stored before the confirm page opens and reads it. Its fresh request id
      // makes every confirmation an order of its own.
      writeMovieDraft({ ownerId, selection, quote, requestId: newMovieRequestId() })
      openMoviePage('confirm')
    } catch (error) {
      // Set before the reload, since dropTaken looks in this message for the names of lost seats.
      change({ message: movieFailureText(error) })
      // Somebody else may have taken a seat.
      void hall.reload()
    }
  })

  /** What is being confirmed must stay what is on screen. */
  function toggle(seat: MovieSeat) {
    if (!isSubmitting.value) change(toggleSeat(seat, seats.value, seatIds.value, limit.value))
  }

  function recommend(count: number) {
    const block = recommendSeats(seats.value, count, limit.value)
    // Without a block seatIds is left out, so the earlier choice stays and just the message
    // changes.
    change(block.length > 0 ? { seatIds: block, message: '' } : { message: `暂时没有连续的${count}人座位` })
  }

  SEATS_ORDERED.on(order => {
    // An order for another show says nothing about this hall.
    if (sameId(order.showId, showId)) ownSeatIds = order.seatIds
  })

  // reactive unwraps the refs, so callers read seatIds or message without .value.
  return reactive({ hall, seatIds, selected, message, isSubmitting, toggle, recommend, confirmSeats })
}
