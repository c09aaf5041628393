import { expect, test } from 'vitest'
import { chartMoney, chartTotal, pointLabel, tileMoney } from './amounts'

test.each([
  [-2350, '-₹2.35K', '₹-2.35K', '₹-2.35K', '-2.35K'],
  [100_000, '₹1.00L', '₹1.00L', '+₹1.00L', '100.00K'],
  [12, '₹12.00', '₹12.00', '+₹12.00', '12.00'],
  [0, '₹0.00', '₹0.00', '+₹0.00', '0.00'],
  [10_000_000, '₹100.00L', '₹100.00L', '+₹100.00L', '10,000.00K'],
  [undefined, '₹0.00', '₹0', '+₹0.00', ''],
])('%s reads %s on a tile, %s along a chart, %s as a total and "%s" beside a point', (value, ...texts) => {
  expect([tileMoney(value), chartMoney(value), chartTotal(value), pointLabel(value)]).toEqual(texts)
})
