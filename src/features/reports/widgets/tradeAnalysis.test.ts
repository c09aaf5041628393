import { expect, it } from 'vitest'
import { answerOf } from './reportAnswer'
import { cardsOf, figuresOf, readStaffAnalysis, readTradeAnalysis, sidesBars } from './tradeAnalysis'

it.each([
  [{ total_trades: '12.7', ce_trades: 'many', pe_trades: null }, ['12', '0', '0', '0', '0']],
  [{ total_trades: 123_456, ce_trades: 3 }, ['1,23,456', '3', '0', '0', '0']],
  [undefined, ['0', '0', '0', '0', '0']],
])('shows the counts of %j as whole numbers', (summary, shown) => {
  const analysis = readTradeAnalysis(answerOf({ summary }))
  expect(cardsOf(analysis).map(({ value }) => value)).toEqual(shown)
  expect(figuresOf(analysis)).toHaveLength(summary ? 5 : 0)
})

it('writes a loss on buy trades in rupees', () => {
  const chart = sidesBars(readTradeAnalysis(answerOf({ chartData: { buySellPnl: [{ name: 'Buy', pnl: '-1234.5' }] } })))
  expect(chart.series[0]?.data.map((pnl) => chart.format?.(Number(pnl)))).toEqual(['₹-1,234.50'])
})

it.each([
  [{ total_trades: 4, pe_trades: 1 }, 'Total: 4 trades • CE:  • PE: 1 • Buy:  • Sell: '],
  [undefined, 'Total: 0 trades • CE: 0 • PE: 0 • Buy: 0 • Sell: 0'],
])('shows staff the counts of %j as they came', (summary, caption) => {
  expect(readStaffAnalysis(answerOf({ summary })).caption).toBe(caption)
})
