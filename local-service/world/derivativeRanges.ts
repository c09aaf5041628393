import { dayNumber, dayText, isTradingDay, previousTradingDay, sessionEnd, sessionStart } from './calendar'
import { contractName } from './contracts'
import { percentOf, sumOf } from './figures'
import { groupBy } from './groupBy'
import { INDICES } from './indices'
import { contractsOf } from './marketContracts'
import { money } from './random'
import type { World } from './world'

/** Milliseconds between two looks at the prices. */
const STEP = 15 * 60_000
const RANKED = 10

/** How far each contract's price moved today, or on the last trading day if the session has yet to begin. */
export function derivativeRanges(world: World) {
  const now = world.time()
  const today = dayNumber(now)
  const day = isTradingDay(today) && now > sessionStart(today) ? today : previousTradingDay(today)
  const start = sessionStart(day)
  const end = Math.min(now, sessionEnd(day))

  const derivatives = INDICES.flatMap((index) =>
    contractsOf(world, index).map((contract) => {
      const prices = []
      for (let at = start; at < end; at += STEP) prices.push(world.prices.contract(contract, at))
      const close = world.prices.contract(contract, end)
      const [open = close] = prices
      const name = contractName(contract)
      return {
        id: contract.id,
        name,
        script: name.replaceAll(' ', ''),
        market: index.name,
        open,
        high: Math.max(...prices, close),
        low: Math.min(...prices, close),
        close,
        gain: money(close - open),
        gain_percent: percentOf(close - open, open),
      }
    }),
  )
  const gainOf = (rows: typeof derivatives) => {
    const total = money(sumOf(rows.map(({ gain }) => gain)))
    return { total_gain: total, avg_gain: rows.length ? money(total / rows.length) : 0 }
  }
  const markets = [...groupBy(derivatives, ({ market }) => market)]
    .map(([market, rows]) => ({ market, count: rows.length, ...gainOf(rows) }))
    .sort((one, other) => other.total_gain - one.total_gain)
  return {
    summary: {
      date: dayText(day),
      total_derivatives: derivatives.length,
      ...gainOf(derivatives),
      max_high: Math.max(0, ...derivatives.map(({ high }) => high)),
      min_low: Math.min(...derivatives.map(({ low }) => low)),
    },
    derivatives,
    top10Markets: markets.slice(0, RANKED),
    worst10Markets: [...markets].reverse().slice(0, RANKED),
  }
}
