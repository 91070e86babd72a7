/*
 * Keeps the chosen film and day, which the three loads read at the moment they run. Each load that
 * succeeds makes the next choice through chooseFilm or chooseDate, the same functions the page
 * calls for a tap, so a choice by hand reloads exactly what depends on it. `schedule` is the one
 * load that stands for dates and shows together.
 */
import { computed, reactive, ref, watch } from 'vue'
import { safeDecode } from '@/kit/pages'
import { getMovieFilmDates, getMovieFilms, getMovieShows, type MovieShow } from '@/tamsel/api/movie'
import { useClock, useToday } from '@/tamsel/composables/use-clock'
import { type Load, useLoad } from '@/tamsel/composables/use-load'
import { movieDateList } from '../movie-time'
import { movieNoticeText, readMovieConfig } from '../sales'

export type CinemaQuery = Record<'id' | 'cityId' | 'filmId' | 'date' | 'name' | 'address', string>

/** One cinema's shows. Three loads, each of which starts the next: the city's films, a film's dates, a day's shows. */
export function useProgramme({ id: cinemaId, cityId, ...query }: Partial<CinemaQuery>) {
  const now = useClock()
  const filmId = ref(query.filmId ?? '')
  const date = ref(query.date ?? '')
  const cinema = ref({ name: safeDecode(query.name ?? ''), address: safeDecode(query.address ?? '') })

  // A film named in the address is kept without a look at the list; otherwise the first one is
  // taken. With no films at all the id is "", which gives no dates, an empty day and no shows, so
  // the chain ends without a further request.
  const offer = useLoad(loadCinemaPage, {
    onLoaded: ({ films }) => chooseFilm(filmId.value || String(films[0]?.id ?? '')),
  })
  // Neither of these loads by itself: the dates need a film and the shows a day, so they wait for
  // a reload.
  const dates = useLoad(loadCinemaDates, { on: 'demand', onLoaded: keepOrFirstDate })
  const shows = useLoad(loadCinemaShows, { on: 'demand', onLoaded: takeCinemaFrom })

  /** While another film's dates are missing, the shows at hand are those of the film before. */
  const schedule = computed<Load<unknown>>(() => (dates.status === 'ready' ? shows : dates))

  async function loadCinemaPage() {
    const [config, films] = await Promise.all([readMovieConfig(), getMovieFilms({ cityId, coming: false })])
    // Just a plain true lets the page go on; a setting that is missing counts as closed.
    if (config.enabled !== true) throw new Error(movieNoticeText(config, '电影服务暂不可用'))
    return { config, films }
  }

  async function loadCinemaDates() {
    return filmId.value ? movieDateList(await getMovieFilmDates({ cityId, filmId: filmId.value })) : []
  }

  async function loadCinemaShows() {
    if (!filmId.value || !date.value) return undefined
    const list = await getMovieShows({ cinemaId, filmId: filmId.value, date: date.value })
    // A day without shows gives the same result as no choice.
    return list.length > 0 ? list : undefined
  }

  function takeCinemaFrom([first]: MovieShow[]) {
    // What the show leaves empty is kept from before, at first from the address of the page.
    cinema.value = { name: first?.cinemaName || cinema.value.name, address: first?.address || cinema.value.address }
  }

  function keepOrFirstDate(offered: string[]) {
    // With d0, d1 and d2 on offer, d2 stays chosen, a past day becomes d0, and an empty list gives
    // "". An unchanged day goes through chooseDate too, because the film may be another one and
    // its shows have to be loaded.
    chooseDate(offered.includes(date.value) ? date.value : (offered[0] ?? ''))
  }

  function chooseFilm(id: string) {
    filmId.value = id
    // The id is set before the reload, since loadCinemaDates reads it from there.
    void dates.reload({ clear: true })
  }

  function chooseDate(chosen: string) {
    date.value = chosen
    void shows.reload({ clear: true })
  }

  // When the day changes, the list of dates is out of date. Its load then runs keepOrFirstDate,
  // which moves on from a day that is no longer offered.
  watch(useToday(), () => dates.reload())

  // `reactive` unwraps the refs, so the page reads `programme.date` without `.value`.
  return reactive({ now, cinema, filmId, date, offer, dates, shows, schedule, chooseFilm, chooseDate })
}
