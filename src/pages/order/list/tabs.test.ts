import { expect, test } from 'vitest'
import { ORDER_TABS, tabOfType } from './tabs'

test.each([
  ['0', '待付款'],
  ['20', '待收货'],
  ['30', '待评价'],
  ['50', '全部'],
  ['all', '全部'],
  ['', '全部'],
  [undefined, '全部'],
])('the type %j opens %s', (type, name) => expect(ORDER_TABS[tabOfType(type)]?.name).toBe(name))
