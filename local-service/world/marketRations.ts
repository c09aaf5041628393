import type { MarketRationLog, RationStatistics } from '@/types/marketRation'
import { dayNumber, isoText, sessionEnd, sessionStart, tradingDaysUpTo } from './calendar'
import { percentOf, sumOf } from './figures'
import { INDICES, type Index } from './indices'
import { between, chance, money } from './random'
import type { World } from './world'

const DAYS = 30
/** Milliseconds between two looks at a market. */
const STEP = 30 * 60_000

interface Look {
  id: number
  index: Index
  at: number
}

/** The looks at all markets, latest first. */
function looksOf(world: World): Look[] {
  let id = 0
  return tradingDaysUpTo(dayNumber(world.time()), DAYS)
    .flatMap((day) => {
      const looks: Look[] = []
      for (let at = sessionStart(day) + STEP; at < Math.min(sessionEnd(day), world.time()); at += STEP)
        for (const index of INDICES) looks.push({ id: ++id, index, at })
      return looks
    })
    .reverse()
}

function toLog(world: World, { id, index, at }: Look): MarketRationLog {
  const guess = (key: number) => chance(world.seed, id, key)
  const suggested = Math.floor(between(guess(61), 4, 40))
  const rise = world.prices.index(index, at) >= world.prices.index(index, at - STEP)
  const ce = money(between(guess(62), rise ? 45 : 20, rise ? 85 : 60))
  const bots = world.bots.filter(({ enableMarkets }) => enableMarkets.split(',').includes(index.key))
  const bot = guess(63) < 0.7 ? bots[Math.floor(guess(64) * bots.length)] : undefined
  return {
    id,
    bots_types_id: INDICES.indexOf(index) + 1,
    bot_type: { name: index.name },
    bot: bot ? { name: bot.name } : null,
    total_suggested: suggested,
    positive_count: Math.round(suggested * between(guess(65), 0.15, 0.9)),
    created_at: isoText(at),
    data: { [index.key]: { ce, pe: money(100 - ce) } },
  }
}

export const rationLogs = (world: World) => looksOf(world).map((look) => toLog(world, look))

export function latestRations(world: World): { data: MarketRationLog[]; count: number } {
  const today = looksOf(world).filter(({ at }) => dayNumber(at) === dayNumber(world.time()))
  return { data: today.slice(0, 10).map((look) => toLog(world, look)), count: today.length }
}

export function rationStatistics(world: World): RationStatistics {
  const logs = rationLogs(world)
  const total = (key: 'total_suggested' | 'positive_count') => sumOf(logs.map((log) => Number(log[key])))
  const markets = INDICES.map(({ key, name }) => {
    const shares = logs.flatMap(({ data }) => (data?.[key] ? [Number(data[key].ce)] : []))
    const ce = shares.length ? money(sumOf(shares) / shares.length) : 0
    return [key, { name, ce, pe: money(100 - ce), count: shares.length }] as const
  })
  return {
    summary: {
      total_logs: logs.length,
      total_suggested: total('total_suggested'),
      total_positive: total('positive_count'),
      positive_ratio: percentOf(total('positive_count'), total('total_suggested')),
    },
    ce_pe_by_market: Object.fromEntries(markets),
  }
}
