/*
 * Serves help sections and single articles, found by id or, if no id matches, by exact title.
 */
import seeds from '../../data/articles.json' with { type: 'json' }
import { defineArea, findById } from '../core/area'

const articles = [...seeds.articles, ...seeds.help.flatMap(({ child }) => child)]

export default defineArea({
  operations: {
    'GET /promotion/article/help': () => seeds.help,
    'GET /promotion/article/get': ({ query }) =>
      findById(articles, query.id) ?? articles.find(({ title }) => title === query.title),
  },
})
