import type { OptionsAnalysis, TradeLogData } from '@/types/tradeLog'
import { previousClose } from './calendar'
import { latestVersionAt } from './marketVersions'
import { investedIn, type Position } from './positions'
import { money } from './random'
import type { World } from './world'

const MINUTE = 60_000
const MINUTES = 10

/** In how many of the last ten minutes a price rose, and in how many it fell. */
export function trendAt(priceAt: (time: number) => number, at: number) {
  const steps = Array.from({ length: MINUTES }, (_, minute) => {
    const start = at - (minute + 1) * MINUTE
    return Math.sign(priceAt(start + MINUTE) - priceAt(start))
  })
  return { up: steps.filter((step) => step > 0).length, down: steps.filter((step) => step < 0).length }
}

/** The market as a bot saw it at a moment. */
export function seenAt(world: World, position: Position, at: number, target: number): TradeLogData {
  const { contract, openedAt } = position
  const priceAt = (time: number) => world.prices.contract(contract, time)
  const past = Array.from({ length: MINUTES + 1 }, (_, minute) => priceAt(at - minute * MINUTE))
  const highest = Math.max(...past)
  const lowest = Math.min(...past)
  const average = past.reduce((sum, price) => sum + price, 0) / past.length
  const { up, down } = trendAt(priceAt, at)
  const aim = money(investedIn(position) * target)
  return {
    cost: money(priceAt(at) * contract.index.lotSize * position.lots),
    netChange: money(priceAt(at) - priceAt(previousClose(at))),
    targetMinProfit: aim,
    targetHalfOfMinProfit: money(aim / 2),
    targetDoubleProfit: money(aim * 2),
    average: money(average),
    highest,
    lowest,
    fluctuationPercentage: money(((highest - lowest) / average) * 100),
    marketSpeed: money((highest - lowest) / MINUTES),
    upTrendCount: up,
    downTrendCount: down,
    upTrend: up > down,
    downTrend: down > up,
    marketVersion: latestVersionAt(at),
    ...(at === openedAt && { optionsTavrin: analysisOf(position, up, down) }),
  }
}

/** The scores that made the bot take the option, and the prices at which it reaches the bot's limits, without the fee. */
function analysisOf({ bot, contract, isSell, openPrice, lots }: Position, up: number, down: number): OptionsAnalysis {
  const gain = (openPrice * Number(bot.minProfitPercentage)) / 100
  const risk = (openPrice * Number(bot.maxHedge)) / 100
  const strength = Math.min(95, 55 + 4 * Math.abs(up - down))
  const away = isSell ? -1 : 1
  const isBullish = (contract.type === 'CE') !== isSell
  return {
    analysis: {
      signal: isSell ? 'SELL' : 'BUY',
      confidence: strength >= 80 ? 'HIGH' : strength >= 65 ? 'MEDIUM' : 'LOW',
      buy_score: isSell ? 100 - strength : strength,
      sell_score: isSell ? strength : 100 - strength,
      suggested_target: money(openPrice + away * gain),
      entry_price: openPrice,
      suggested_stop_loss: money(openPrice - away * risk),
      risk_reward_ratio: money(gain / risk),
      max_risk: money(risk * contract.index.lotSize * lots),
      breakeven_point: contract.strike + (contract.type === 'CE' ? openPrice : -openPrice),
    },
    greek_analysis: {
      delta_score: strength,
      delta_interpretation: 'Moves well with the index',
      gamma_score: 58,
      gamma_interpretation: 'Reacts quickly near the strike',
      theta_score: isSell ? 74 : 36,
      theta_interpretation: isSell ? 'Time works for the seller' : 'Loses value with every hour',
      vega_score: 52,
      vega_interpretation: 'Little exposed to volatility',
      iv_score: 61,
      iv_interpretation: 'Fairly priced',
    },
    market_analysis: {
      oi_score: 72,
      volume_score: 81,
      liquidity_score: 77,
      market_sentiment: isBullish ? 'BULLISH' : 'BEARISH',
    },
  }
}
