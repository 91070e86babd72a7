import { newUuidV4 } from '@/tamsel/helper/id'
import { itemsOf } from '@/tamsel/helper/list'
import { fieldsOf } from '@/tamsel/helper/record'
import { failureOf, type Id, isSuccess, type PageQuery, type PageResult, request } from '@/tamsel/request'
import { NUMBERED, SILENT } from '../options'

export const MOVIE_UNAVAILABLE = '电影票服务暂不可用，请稍后重试'

/**
 * Resolves the bare `data` and throws the backend's message. It never toasts: the pages show their own states, with a
 * retry after a refusal too. The error's `cause` tells a `Refusal` from silence. A call that wants a login rejects with no
 * error: the popup has opened, and says it all.
 */
export async function movieRequest<Data>(
  name: string,
  params: object = {},
  method: 'GET' | 'POST' = 'GET',
  auth = false,
  options: Partial<typeof NUMBERED> = {},
) {
  const custom = { auth, ...SILENT, ...options }
  const answer = await request<Data>({ url: `/movie/${name}`, method, data: params, custom })
  if (isSuccess(answer)) return answer.data
  const cause = failureOf(answer, answer ? MOVIE_UNAVAILABLE : '请检查网络后重试')
  throw new Error(cause.message, { cause })
}

/** Seconds, milliseconds, or a text that means UTC+8 unless it names a zone. */
export type MovieTime = number | string | null | undefined

/** Whole fen, as a number or a numeric text. */
export type MovieFen = number | string | null | undefined

export interface MovieConfig {
  /** Only `true` opens the service, and likewise ordering. */
  enabled?: boolean
  orderEnabled?: boolean
  /** What to say while either is closed. */
  message?: string | null
}

export interface MovieCity {
  id: Id
  name: string
  pinyin?: string
}

export interface MovieFilm {
  id: Id
  name: string
  poster?: string
  score?: number | string | null
  genres?: string
  /** Minutes. */
  duration?: number
  cast?: string
  releaseDate?: string
  synopsis?: string
  /** Of the cheapest ticket. */
  priceFen?: MovieFen
}

export interface MovieCinema {
  id: Id
  name: string
  address?: string
  /** Of the cheapest ticket. */
  priceFen?: MovieFen
  distanceText?: string
}

/** One screening. */
export interface MovieShow {
  id: Id
  filmId?: Id
  filmName?: string
  poster?: string
  cinemaName?: string
  address?: string
  hallName?: string
  language?: string
  startTime?: MovieTime
  endTime?: MovieTime
  stopSellTime?: MovieTime
  priceFen?: MovieFen
}

/** The two halves of a couple seat. */
export const LOVE_SEAT = { LEFT: 1, RIGHT: 2 } as const

export interface MovieSeat {
  id: Id
  name: string
  row: number
  column: number
  /** "EMPTY" is a place of the grid without a seat; any other word is a seat that cannot be chosen. */
  status: 'AVAILABLE' | 'SOLD' | 'EMPTY' | (string & {})
  loveSeat?: number
  priceFen?: MovieFen
}

export interface MovieSeatMap {
  show?: MovieShow
  seats?: MovieSeat[]
  maxSeats?: number | string | null
}

export type MovieShowKey = Record<'cityId' | 'cinemaId' | 'filmId' | 'date' | 'showId', string>

export interface MovieSelection extends MovieShowKey {
  seatIds: string[]
}

export interface MovieQuote {
  show?: MovieShow
  seats?: Pick<MovieSeat, 'id' | 'name' | 'priceFen'>[]
  totalFen: MovieFen
}

export type MovieOrderStatus =
  'PENDING_PAYMENT' | 'PAID' | 'ISSUING' | 'ISSUED' | 'REFUNDING' | 'REFUNDED' | 'CLOSED' | 'MANUAL_REVIEW'

export interface MovieTicket {
  seatNames?: string[]
  qrCodeUrl?: string
  ticketCode?: string
}

export interface MovieOrder {
  id: Id
  orderNo?: string
  status: MovieOrderStatus | (string & {})
  /** Set while a payment proof awaits its review. */
  personalQrReview?: unknown
  payOrderId?: Id | null
  /** The payment deadline. */
  expireTime?: MovieTime
  /** Stands in place of the state's own description. */
  message?: string | null
  show?: MovieShow
  seats?: Pick<MovieSeat, 'name'>[]
  tickets?: MovieTicket[]
  createTime?: MovieTime
  mobileMasked?: string
  totalFen?: MovieFen
}

export type MovieOrderPage = PageResult<MovieOrder>

export interface NewMovieOrder extends MovieSelection {
  mobile: string
  requestId: string
  /** The total that the user has seen; the backend refuses any other price. */
  expectedTotalFen: MovieFen
}

/** An answer that is no list counts as an empty one. */
const movieList = <Item>(name: string, query?: object) => movieRequest(name, query).then(itemsOf<Item>)

/** A record without the field that makes it one is a failure, like no answer. */
async function holding<Data>(field: keyof Data & string, answer: Promise<Data>) {
  if (!fieldsOf(await answer)[field]) throw new Error(MOVIE_UNAVAILABLE)
  return answer
}

export const getMovieConfig = () => movieRequest<MovieConfig | null>('config')

export const getMovieCities = () => movieList<MovieCity>('cities')

export const reverseGeocodeMovieCity = (position: { latitude: number; longitude: number }) =>
  movieRequest<unknown>('reverse-geocode', position)

export const getMovieFilms = (query: { cityId?: Id; coming: boolean }) => movieList<MovieFilm>('films', query)

export const getMovieCinemas = (query: { cityId?: Id; filmId?: Id; date?: string; keyword: string }) =>
  movieList<MovieCinema>('cinemas', query)

export const getMovieFilmDates = (query: { cityId?: Id; filmId?: Id }) =>
  movieRequest<(string | { date: string })[]>('film-dates', query)

export const getMovieShows = (query: { cinemaId?: Id; filmId: Id; date: string }) =>
  movieList<MovieShow>('shows', query)

export const getMovieSeatMap = (show: Partial<MovieShowKey>) => movieRequest<MovieSeatMap | null>('seat-map', show)

export const quoteMovieOrder = (selection: MovieSelection) =>
  holding('show', movieRequest<MovieQuote>('order/quote', selection, 'POST', true))

export const createMovieOrder = (order: NewMovieOrder) =>
  holding('id', movieRequest<MovieOrder>('order/create', order, 'POST', true, NUMBERED))

export const getMovieOrderPage = (query: PageQuery) => movieRequest<MovieOrderPage>('order/page', query, 'GET', true)

export const getMovieOrder = (key: { id: Id } | { payOrderId: Id }) =>
  holding('id', movieRequest<MovieOrder>('order/get', key, 'GET', true))

export const cancelMovieOrder = (id: Id) => movieRequest<unknown>('order/cancel', { id }, 'POST', true)

export const newMovieRequestId = () => `movie-${newUuidV4()}`
