import { expect, it } from 'vitest'
import { balancesOf, computeFigure, formatElectricityAmount } from './balances'

it.each([
  ['123456.0', '12.34万', '12.34万'],
  [100000, '10万', '10万'],
  ['12,345.678', '1.23万', '1.23万'],
  ['11300', '1.13万', '1.13万'],
  ['-25990', '-2.59万', '-2.59万'],
  ['9999.999', '9,999.99', '9,999.999'],
  ['1,234.5678912', '1,234.56', '1,234.567891'],
  [1e-7, '0', '0'],
  [undefined, '0', '0'],
  ['很多', '0.00', '0'],
])('%s reads %s as compute and %s as electricity', (value, compute, electricity) => {
  expect([computeFigure(value), formatElectricityAmount(value)]).toEqual([compute, electricity])
})

it('each balance is of its own asset', () => {
  const balances = balancesOf({
    energyAssets: { electricityAvailable: 1, computeAvailable: 2 },
    assetReport: { cumulativeEarnedCompute: 3 },
  })
  expect(balances.map(({ label, value }) => label + value)).toEqual(['电力1', '算力2', '储电池3'])
})
