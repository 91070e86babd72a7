// Which film runs where and when. Nothing is stored: a show follows from its cinema, film, day and slot.
import type { MovieCinema, MovieCity, MovieFilm, MovieOrderStatus, MovieShow } from '@/tamsel/api/movie'
import seeds from '../../data/films.json' with { type: 'json' }
import { findById, refuse } from '../core/area'
import { clockText, timeOf } from '../core/clock'
import type { World } from '../core/world'

export const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS
const DAYS_ON_SALE = 5
/**
 * Exceeds the longest lead of the show about to begin, which is 10 minutes, so that show is past
 * its sale from the start.
 */
const STOPS_SELLING_BEFORE_MS = 15 * MINUTE_MS
const USUAL_PRICE_FEN = 3600
/** The slot of the show that is about to begin; the timetable's slots count from 1. */
const BEGINNING = 0

/**
 * The release day counts from today: zero or less is showing, more is still to come. A film
 * without a price costs the usual one.
 */
type Film = MovieFilm & { id: number; duration: number; releaseDay: number; priceFen?: number }
type Cinema = MovieCinema & { id: number; cityId: number; surchargeFen: number; afterIssuing?: MovieOrderStatus }

export const cities: (MovieCity & { latitude: number; longitude: number })[] = seeds.cities
export const films: Film[] = seeds.films
export const cinemas = seeds.cinemas as Cinema[]

export interface Screening {
  show: MovieShow & { id: string; priceFen: number }
  cinema: Cinema
  plan: string[]
  maxSeats: number
  /**
   * In milliseconds, for comparison with the clock; the show carries the same moment as text.
   */
  stopSellTime: number
}

export const dateIn = (world: World, days: number) => clockText(world.now() + days * DAY_MS).slice(0, 10)

/**
 * Today and the four days after it.
 */
export const datesOnSale = (world: World) => Array.from({ length: DAYS_ON_SALE }, (_, day) => dateIn(world, day))

export const isShowing = (film: Film) => film.releaseDay <= 0

/**
 * Both sides become text, since the city id arrives from a query. A missing id matches no cinema.
 */
export const cinemasIn = (cityId: unknown) => cinemas.filter(cinema => String(cinema.cityId) === String(cityId))

/**
 * Leaves out the hall's surcharge, which screeningOf adds for a particular show.
 */
export const lowestPrice = (cinema: Cinema, film: Film) => (film.priceFen ?? USUAL_PRICE_FEN) + cinema.surchargeFen

export const refuseUnknownShow = () => refuse(1030001000, '场次不存在或已下架')

export function screeningOf(world: World, cinemaId: unknown, filmId: unknown, date: string, slot: number): Screening {
  const cinema = findById(cinemas, cinemaId) ?? refuseUnknownShow()
  const film = findById(films, filmId) ?? refuseUnknownShow()
  // Slot 0 has no timetable entry of its own and borrows the hall and seat limit of the first.
  const entry = seeds.timetable[Math.max(slot - 1, 0)] ?? refuseUnknownShow()
  const hall = seeds.halls[entry.hall] ?? refuseUnknownShow()
  const step = 5 * MINUTE_MS
  // Slot 0 starts on the second five-minute mark ahead: at 10:03 or at 10:00 sharp that is 10:10.
  // Other slots shift by cinema and film so that they don't all start together: ids 2 and 9 sum to
  // 11, leaving 2 steps, or 10 minutes. The shift is at most 40 minutes.
  const startTime =
    slot === BEGINNING
      ? (Math.floor(world.now() / step) + 2) * step
      : timeOf(`${date} 00:00`) + entry.minute * MINUTE_MS + ((cinema.id + film.id) % 9) * step
  const stopSellTime = startTime - STOPS_SELLING_BEFORE_MS
  // The id joins cinema, film, date and slot. It is split again by screeningNamed, matched against
  // orders and used to draw the sold seats, so its form must stay stable. For slot 0 it stays the
  // same all day while the start time rolls forward.
  const show = {
    id: [cinema.id, film.id, date, slot].join('_'),
    filmId: film.id,
    filmName: film.name,
    poster: film.poster,
    cinemaName: cinema.name,
    address: cinema.address,
    hallName: hall.name,
    language: hall.language,
    startTime: clockText(startTime),
    endTime: clockText(startTime + film.duration * MINUTE_MS),
    stopSellTime: clockText(stopSellTime),
    priceFen: lowestPrice(cinema, film) + hall.surchargeFen,
  }
  return { show, cinema, plan: hall.plan, maxSeats: entry.maxSeats ?? 4, stopSellTime }
}

/** The day's shows that are still on sale. Today's begin with one that no longer is. */
export function screeningsOn(world: World, cinemaId: unknown, filmId: unknown, date = '') {
  // A date outside the sale window, or a film not yet showing, gives an empty list and not a
  // refusal.
  if (!datesOnSale(world).includes(date) || !findById(films.filter(isShowing), filmId)) return []
  const inSlot = (slot: number) => screeningOf(world, cinemaId, filmId, date, slot)
  const onSale = seeds.timetable.map((_, index) => inSlot(index + 1)).filter(each => each.stopSellTime > world.now())
  return date === dateIn(world, 0) ? [inSlot(BEGINNING), ...onSale] : onSale
}

export function screeningNamed(world: World, showId = '') {
  // The slot is not read here. The whole id must match a show listed now, so a timetable show is
  // refused once its sale stops.
  const [cinemaId, filmId, date] = showId.split('_')
  return screeningsOn(world, cinemaId, filmId, date).find(({ show }) => show.id === showId) ?? refuseUnknownShow()
}
