import { describe, expect, test } from 'vitest'
import { openSelection, preselectDefaultSku, type SkuSelection, toggleValue } from './selection'

// A value is one character; red and blue are colours, S and M sizes, x and y editions.
const PROPERTIES = ['rb', 'SM', 'xy']
const propertyOf = (value: string) => PROPERTIES.findIndex(values => values.includes(value))

/** "rS rM:0" is red S in stock and red M sold out. The ids count from 1. */
const skusOf = (text: string) =>
  text.split(' ').map((entry, index) => {
    const [values = '', stock = 5] = entry.split(':')
    const properties = [...values].map(valueName => ({
      propertyId: propertyOf(valueName),
      propertyName: '',
      valueId: valueName.charCodeAt(0),
      valueName,
    }))
    return { id: index + 1, stock: Number(stock), properties }
  })

const tap = (stock: string, from: SkuSelection, values: string) =>
  [...values].reduce((state, value) => toggleValue(skusOf(stock), state, propertyOf(value), value.charCodeAt(0)), from)

const preselected = (stock: string) => preselectDefaultSku(skusOf(stock), openSelection(skusOf(stock)))

const summary = ({ currentPropertyArray, properties, skuId }: SkuSelection) => [
  String.fromCharCode(...currentPropertyArray.values()),
  properties.flatMap(({ values }) => values.filter(value => value.disabled).map(value => value.name)).join(''),
  skuId,
]

describe('the default choice', () => {
  test.each([
    ['takes the first values', 'rS rM bS bM', 'rS', '', 1],
    ['leaves a size open that the colour rules out', 'rS:0 rM bS bM', 'r', 'S', undefined],
    ['does not try a second value', 'r:0 b', '', 'r', undefined],
    ['takes the earlier of two equal SKUs in stock', 'rS:0 rS rS', 'rS', '', 2],
    ['can be complete and match nothing', 'rSx:0 rSy bSx rMx', 'rSx', '', undefined],
    ['finds nothing without properties', ':5', '', '', undefined],
  ])('%s', (_, stock, ...expected) => expect(summary(preselected(stock))).toEqual(expected))
})

describe('taps', () => {
  test.each([
    ['choosing narrows the other properties only', 'rS rM bS:0 bM', 'b', 'b', 'S', undefined],
    ['a second tap clears, and narrows by what is left', 'rS rM bS bM', 'rSS', 'r', 'b', undefined],
    ['clearing everything frees what is in stock', 'rS rM:0 bS', 'rSSr', '', 'M', undefined],
    ['another value replaces the chosen one', 'rS rM bS bM', 'rSb', 'bS', '', 3],
    ['a dead end keeps its choices', 'rSx bMy bMx', 'rMxx', 'rM', 'rbSMxy', undefined],
    ['and is left by clearing one', 'rSx bMy bMx', 'rMxxr', 'M', 'rS', undefined],
  ])('%s', (_, stock, taps, ...expected) => {
    expect(summary(tap(stock, openSelection(skusOf(stock)), taps))).toEqual(expected)
  })

  test('the count passes to the next SKU even above its stock, but not through an incomplete choice', () => {
    const stock = 'r b:2'
    const three = { ...preselected(stock), count: 3 }
    expect(tap(stock, three, 'b')).toMatchObject({ skuId: 2, count: 3 })
    expect(tap(stock, three, 'rb')).toMatchObject({ skuId: 2, count: 1 })
  })
})
