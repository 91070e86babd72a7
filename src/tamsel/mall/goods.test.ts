/*
 * Checks how SKU lists become picker properties and how counts become short sales, exchange and
 * stock labels. The functions are pure, so each case only passes input and compares the whole
 * result.
 */
import { expect, test } from 'vitest'
import { pointSalesText, salesText, skusToProperties, stockText } from './goods'

const colour = (valueId: number, valueName: string) => ({ propertyId: 9, propertyName: '颜色', valueId, valueName })
const size = (valueId: number, valueName: string) => ({ propertyId: 2, propertyName: '尺码', valueId, valueName })

test('a picker gets every property and value once, in the order of the SKUs rather than of their ids', () => {
  // Property 9 precedes 2, and value 21 precedes 20, so sorting by id would fail here.
  const properties = skusToProperties([
    { properties: [colour(8, '白'), size(21, 'M')] },
    { properties: [colour(8, '白'), size(20, 'L')] },
    { properties: [colour(3, '蓝'), size(21, 'M')] },
  ])
  expect(properties.map(({ name, values }) => [name, ...values.map(value => value.name)])).toEqual([
    ['颜色', '白', '蓝'],
    ['尺码', 'M', 'L'],
  ])
})

// 9999 has four digits, so the step is 1000 and 9999 - 999 leaves 9000. 407348 / 10000 floors to
// 40.
test.each([
  [salesText, 'exact', 1268, '已售1268件'],
  [salesText, undefined, 99, '已售99件'],
  [salesText, undefined, 199, '已售100+'],
  [salesText, 'sketchy', 9999, '已售9000+'],
  [salesText, undefined, 407_348, '已售40万+'],
  [pointSalesText, 'exact', undefined, '已兑0件'],
  [pointSalesText, 'exact', Number.NaN, '已兑--件'],
  [stockText, 'exact', -2, '库存0件'],
])('counts are exact on request and never rounded up (%#)', (text, showType, count, expected) => {
  expect(text(showType, count)).toBe(expected)
})
