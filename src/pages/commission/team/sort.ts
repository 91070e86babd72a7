import type { BrokerageTeamQuery } from '@/tamsel/api/trade/brokerage'

export const TEAM_SORT_OPTIONS = [
  { label: '团队排序', field: 'userCount' },
  { label: '金额排序', field: 'price' },
  { label: '订单排序', field: 'orderCount' },
] as const

export interface TeamSort {
  field: NonNullable<BrokerageTeamQuery['sortingField.field']>
  order: NonNullable<BrokerageTeamQuery['sortingField.order']>
}

const MARKS = {
  desc: { picture: '/static/img/shop/sort1.png', name: '从高到低' },
  asc: { picture: '/static/img/shop/sort3.png', name: '从低到高' },
  '': { picture: '/static/img/shop/sort2.png', name: '' },
}

const orderOf = (sort: TeamSort, field: TeamSort['field']) => (sort.field === field ? sort.order : '')

export const sortMark = (sort: TeamSort, field: TeamSort['field']) => MARKS[orderOf(sort, field)]

/** The first tap on a field sorts descending, and each further one turns the order round. */
export const sortAfterTap = (sort: TeamSort, field: TeamSort['field']): TeamSort => ({
  field,
  order: orderOf(sort, field) === 'desc' ? 'asc' : 'desc',
})
