/*
 * Answers what can be seen before buying: cities, films, cinemas, dates, shows and the seats of
 * one hall. Nearly all of it is computed from the programme at the moment of asking; only the seat
 * map also depends on existing orders. The sales switch kept here is read again when an order is
 * created.
 */
import type { MovieConfig } from '@/tamsel/api/movie'
import { defineArea, findById } from '../core/area'
import { type World, worldState } from '../core/world'
import { currentSeats } from './lifecycle'
import {
  cinemasIn,
  cities,
  dateIn,
  datesOnSale,
  films,
  isShowing,
  lowestPrice,
  screeningNamed,
  screeningsOn,
} from './programme'

/** How far a position may be from a city's centre to belong to it, in degrees. */
const CITY_RADIUS = 0.6

/**
 * The control below assigns into this object, so a partial change keeps the other fields. Browsing
 * goes on when sales are off; only order creation checks the two flags.
 */
export const movieSales = worldState<MovieConfig>(() => ({ enabled: true, orderEnabled: true, message: '' }))

export default defineArea({
  operations: {
    'GET /movie/config': ({ world }) => movieSales(world),

    'GET /movie/cities': () => cities.map(({ id, name, pinyin }) => ({ id, name, pinyin })),

    'GET /movie/reverse-geocode'({ query }) {
      // Takes the first city in range by plain distance in degrees. Offsets of 0.3 and 0.5 give
      // about 0.58 and match; 0.4 and 0.5 give about 0.64 and do not. Missing coordinates become
      // NaN and match nothing.
      const city = cities.find(
        ({ latitude, longitude }) =>
          Math.hypot(latitude - Number(query.latitude), longitude - Number(query.longitude)) < CITY_RADIUS,
      )
      return { regeocode: { addressComponent: { city: city ? `${city.name}市` : [] } } }
    },

    'GET /movie/films'({ world, query }) {
      // Coming films are listed even for a city without cinemas; showing films are not.
      const isComing = query.coming === 'true'
      if (!isComing && cinemasIn(query.cityId).length === 0) return []
      return films
        .filter(film => isShowing(film) !== isComing)
        .map(({ releaseDay, ...film }) => ({ ...film, releaseDate: dateIn(world, releaseDay) }))
    },

    'GET /movie/cinemas'({ world, query: { cityId, filmId, date, keyword = '' } }) {
      const film = findById(films, filmId)
      // Without a film the price is the lowest over all showing films. An unknown film id also
      // lands here, but the screening filter then drops each cinema.
      const priced = film ? [film] : films.filter(isShowing)
      return cinemasIn(cityId)
        .filter(({ name, address }) => `${name} ${address}`.includes(keyword))
        .filter(({ id }) => !filmId || screeningsOn(world, id, filmId, date).length > 0)
        .map(cinema => {
          const { id, name, address, distanceText } = cinema
          const priceFen = Math.min(...priced.map(each => lowestPrice(cinema, each)))
          return { id, name, address, distanceText, priceFen }
        })
    },

    'GET /movie/film-dates': ({ world, query }) =>
      findById(films.filter(isShowing), query.filmId) && cinemasIn(query.cityId).length > 0 ? datesOnSale(world) : [],

    'GET /movie/shows': ({ world, query }) =>
      screeningsOn(world, query.cinemaId, query.filmId, query.date).map(({ show }) => show),

    'GET /movie/seat-map'({ world, query }) {
      // An id that names no listed show is refused here, so the seats need no check of their own.
      const screening = screeningNamed(world, query.showId)
      return { show: screening.show, seats: currentSeats(world, screening), maxSeats: screening.maxSeats }
    },
  },

  controls: { movieSales: (world: World, change: MovieConfig) => Object.assign(movieSales(world), change) },
})
