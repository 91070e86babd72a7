/*
 * Reads the help centre, grouped by category, and single articles.
 */
import { NO_LOADING } from '@/tamsel/api/options'
import { type Id, request, requestList } from '@/tamsel/request'

export interface Article {
  id: number
  title: string
  /** HTML from outside. */
  content: string
  introduction?: string
}

export interface HelpCategory {
  name: string
  /**
   * These are full `Article` records with their `content`, so the same care with outside HTML
   * applies here as for `getArticle`.
   */
  child: Article[]
}

export const getHelpCenter = () =>
  requestList<HelpCategory>({ url: '/promotion/article/help', method: 'GET', custom: NO_LOADING })

/** By id or, without one, by title. */
export const getArticle = (id?: Id, title?: string) =>
  request<Article | null>({ url: '/promotion/article/get', method: 'GET', params: { id, title } })
