/*
 * Decides from the service's config and a show's times whether tickets can be ordered, and words a
 * closure or failure for the user.
 */
import { getMovieConfig, MOVIE_UNAVAILABLE, type MovieConfig, type MovieShow } from '@/tamsel/api/movie'
import { errorText } from '@/tamsel/helper/error'
import { textOf } from '@/tamsel/helper/text'
import { liesAhead } from './movie-time'

/**
 * No answer becomes an empty config, which isOrderingOpen reads as closed.
 */
export const readMovieConfig = async (): Promise<MovieConfig> => (await getMovieConfig()) ?? {}

/**
 * Both switches must be exactly true; an absent one closes ordering.
 */
export const isOrderingOpen = ({ enabled, orderEnabled }: MovieConfig) => enabled === true && orderEnabled === true

/**
 * A show whose sale stops at 19:15 is off sale at 19:15 sharp, though it starts at 19:30.
 */
export const isShowOnSale = (show: MovieShow | undefined, config: MovieConfig, now = Date.now()) =>
  isOrderingOpen(config) && liesAhead(show?.startTime, now) && liesAhead(show?.stopSellTime, now)

/** Nothing where the login popup has opened. */
export const movieFailureText = (failure: unknown) =>
  failure instanceof Error ? errorText(failure, MOVIE_UNAVAILABLE) : ''

/** The operator's own words for a closed service, else ours. */
export function movieNoticeText({ message }: MovieConfig, fallback: string, suffix?: string) {
  const text = textOf(message) || fallback
  return suffix ? `${text}，${suffix}` : text
}
