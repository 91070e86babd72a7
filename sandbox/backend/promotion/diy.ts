/*
 * Serves the seeded page designs and live rooms. An unknown page is refused, an unknown template
 * yields nothing, and unknown room ids are dropped from the list.
 */
import templates from '../../data/templates.json' with { type: 'json' }
import { defineArea, findById, listOf, refuse } from '../core/area'

export default defineArea({
  operations: {
    'GET /promotion/diy-template/used': () => templates.template,

    'GET /promotion/diy-template/get': ({ query }) => findById([templates.template], query.id),

    'GET /promotion/diy-page/get': ({ query }) =>
      findById(templates.pages, query.id) ?? refuse(1013018000, '装修页面不存在'),

    'GET /app/mplive/getRoomList': ({ query }) =>
      listOf(query.ids).flatMap(id => findById(templates.liveRooms, id) ?? []),

    'GET /app/mplive/getMpLink': () => templates.liveLink,
  },
})
