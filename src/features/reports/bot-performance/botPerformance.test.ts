import { expect, it } from 'vitest'
import { csvText } from '@/shared/formats/csv'
import { answerOf } from '../widgets/reportAnswer'
import { cardsOf, figuresOf } from './botCards'
import { botProfitFactor, csvRows, readBotPerformance } from './botPerformance'

const read = (rows: object[], summary?: object) =>
  readBotPerformance(answerOf({ summary, chartData: { botPerformance: rows } }))

const bot = (total_pnl: number, profitable_trades: number, loss_trades: number) => {
  const closed_trades = profitable_trades + loss_trades
  return { total_pnl, profitable_trades, loss_trades, closed_trades, total_trades: closed_trades + 1 }
}

it.each([
  { what: 'a gain and a loss', bots: [bot(300, 2, 1), bot(-100, 1, 2)], factors: [999, 0], inAll: 3 },
  { what: 'a loss without losing trades', bots: [bot(-50, 2, 0)], factors: [999], inAll: 0 },
  { what: 'a gain without winning trades', bots: [bot(50, 0, 1)], factors: [0], inAll: 0 },
  { what: 'gains alone', bots: [bot(50, 1, 0), bot(20, 3, 1)], factors: [999, 999], inAll: 999 },
  { what: 'no bots', bots: [], factors: [], inAll: 0 },
])('works out the profit factors for $what', ({ bots, factors, inAll }) => {
  const { rows, totals } = read(bots)
  expect(rows.map(botProfitFactor)).toEqual(factors)
  expect(totals.profit_factor).toBe(inAll)
})

it('divides the wins by the closed trades, and the result by all trades', () => {
  const { totals } = read([bot(300, 2, 1), bot(-100, 1, 2)])
  expect(totals).toMatchObject({ total_trades: 8, win_rate: 50, avg_pnl_per_trade: 25 })
})

it('takes the result from the summary, and writes no word beside a result of 0', () => {
  const performance = read([bot(5, 1, 0)], { total_bots: 1, total_pnl: -1234.5 })
  expect(cardsOf(performance)[0]).toMatchObject({ value: '₹-1,234.50', tone: 'loss', notes: [{ text: 'Net loss' }] })
  expect(cardsOf(read([]))[0]).toMatchObject({ value: '₹0.00', notes: [] })
  expect(figuresOf(read([]))).toEqual([])
})

it('names a bot without a name by its number', () => {
  const bots = [{ bot_id: 7 }, { bot_id: 8, bot_name: null }, { bot_id: 9, bot_name: 'Swing' }]
  expect(read(bots).rows.map(({ bot_name }) => bot_name)).toEqual(['Bot #7', 'Bot #8', 'Swing'])
})

it('exports the bots as CSV, where no name can run as a formula', () => {
  const rows = ['Swing, "fast"', '=SUM(1)', '\tTab'].map((bot_name) => ({
    ...bot(-1234.5, 1, 2),
    bot_name,
    win_rate: 33.33,
    total_investment: 50_000,
  }))
  expect(csvText(csvRows(read(rows).rows), '\n').split('\n')).toEqual([
    'Bot Name,Total P&L,Win Rate %,Total Trades,Wins,Losses,Open,Investment,Profit Factor',
    '"Swing, ""fast""",-1234.5,33.33,4,1,2,1,50000,0.00',
    "'=SUM(1),-1234.5,33.33,4,1,2,1,50000,0.00",
    "'\tTab,-1234.5,33.33,4,1,2,1,50000,0.00",
  ])
})
