import { expect, it } from 'vitest'
import type { AdminBotRow } from '@/types/remote/admin/bots'
import { compactMoney, marketTags, netAmount, standingOf, winRateOf, winTone } from './figures'

const bot = (fields: Partial<AdminBotRow>): AdminBotRow => ({ id: 1, ...fields })

it.each<[Partial<AdminBotRow>, number, string]>([
  [{ winRate: '60', profitTradeCount: 1, lossTradeCount: 3 }, 60, 'profit'],
  [{ profitTradeCount: 3, lossTradeCount: 1 }, 75, 'profit'],
  [{ winRate: null, profitTradeCount: 2, lossTradeCount: 3 }, 40, 'warn'],
  [{}, 0, 'loss'],
])('reads the win rate of %j as %d percent', (fields, rate, tone) => {
  expect(winRateOf(bot(fields))).toEqual(rate)
  expect(winTone(winRateOf(bot(fields)))).toEqual(tone)
})

it('writes amounts and markets in short', () => {
  const amounts = [12_500_000, '-340000', 12_500, -45_600, 999, null]
  expect(amounts.map(compactMoney)).toEqual(['₹1.25Cr', '-₹3.4L', '₹12.5K', '-₹45.6K', '₹999', '₹0'])
  expect([0, '1234.5', -80, undefined].map(netAmount)).toEqual(['+₹0.00', '+₹1,234.50', '-₹80.00', '₹0.00'])
  expect(marketTags(bot({ enableMarkets: 'nifty_50, sensex,,midcap_x' }))).toEqual(['N50', 'SX', 'MIDC'])
  expect(marketTags(bot({}))).toEqual([])
})

it('shows a stopped bot as stopped, whatever its result', () => {
  const tones = [{ netProfitAndLoss: 5 }, { status: true, netProfitAndLoss: '5' }, { status: true }].map(
    (fields) => standingOf(bot(fields)).tone,
  )
  expect(tones).toEqual(['neutral', 'profit', 'neutral'])
})
