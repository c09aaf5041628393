import { expect, it } from 'vitest'
import { answerOf } from '../widgets/reportAnswer'
import { cardsOf, readUserStatistics, winRateTone } from './userStatistics'

const read = (payload: Record<string, unknown>) => readUserStatistics(answerOf(payload))

it.each([
  [{ includesPaperTrades: true, includesLiveTrades: true, hasPaidPlan: true }, ['Paper Trading', 'Live Trading']],
  [{ includesPaperTrades: true, includesLiveTrades: true, hasPaidPlan: false }, ['Paper Trading']],
  [{ includesLiveTrades: true, hasPaidPlan: true }, ['Live Trading']],
  [{ hasPaidPlan: true, lastUpdated: 'now' }, []],
])('for an answer with %j shows the parts %j', (flags, labels) => {
  expect(read(flags).modes.map(({ label }) => label)).toEqual(labels)
})

it('links the best day, market and bot to their screens, if the service gives their ids', () => {
  const topPerformers = {
    day: { date: '2026-03-12', displayDateShort: '12 Mar', totalTrades: 4, totalPnl: '120' },
    market: { key: 'bank_nifty', name: 'Bank Nifty', totalPnl: 80 },
    bot: { name: 'Swing', totalPnl: 70 },
    trade: null,
  }
  const [paper] = read({ includesPaperTrades: true, paper: { topPerformers } }).modes
  expect(paper?.data.performers).toMatchObject([
    { amount: 120, note: '12 Mar (4 trades)', to: { path: '/reports/calendar-stats', query: { date: '2026-03-12' } } },
    { note: 'Bank Nifty', to: '/market/bank_nifty' },
    { note: 'Swing', to: undefined },
  ])
})

it('grades the win rate by its value and writes it rounded', () => {
  expect([60, 59.99, 40, 39.9].map(winRateTone)).toEqual(['profit', 'neutral', 'neutral', 'loss'])
  const [paper] = read({ includesPaperTrades: true, paper: { summary: { winRate: 59.99, totalPnl: -5 } } }).modes
  const [result, , winRate] = paper ? cardsOf(paper.data) : []
  expect(winRate).toMatchObject({ value: '60.0%', tone: 'neutral' })
  expect(result).toMatchObject({ value: '₹-5.00', tone: 'loss', notes: [{ text: '0.00%' }] })
})

it.each([
  [{ month: 'March', year: 2026 }, 'March 2026'],
  [{ month: 'March' }, ''],
  [undefined, ''],
])('names the period of %j "%s"', (pnlPeriod, period) => {
  expect(read({ pnlPeriod }).period).toBe(period)
})
