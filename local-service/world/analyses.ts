import type {
  AnalysisRun,
  LiveIndex,
  MarketForecast,
  OpenSessionRun,
  Recommendation,
  TradeAnalysis,
} from '@/types/analyses'
import type { MarketKey } from '@/types/market'
import { dayNumber, dayText, isoText, sessionEnd, sessionStart, tradingDaysUpTo } from './calendar'
import { contractName } from './contracts'
import { INDICES, type Index } from './indices'
import { pnlAt, type Position } from './positions'
import { quoteOf } from './quotes'
import { between, chance, money } from './random'
import type { World } from './world'

const MODEL = 'opencode-go/deepseek-v4-flash'
const MARKETS: MarketKey[] = ['nifty_50', 'bank_nifty', 'sensex']
const ANALYSED = INDICES.filter(({ key }) => MARKETS.includes(key))

/** How many days have an analysis that nobody asked for. Each was made half an hour before the market opened. */
const DAYS = 40
const BEFORE_OPENING = 30 * 60_000

/** Milliseconds for which an analysis waits, and then runs. */
const WAITS = 3_000
const RUNS = 9_000
const endOf = ({ startedAt }: { startedAt: number }) => startedAt + WAITS + RUNS
/** The share of runs that fail. */
const FAILS = 0.08

interface Ordered {
  id: number
  startedAt: number
  model: string
  /** Whether the run may fail. An analysis that somebody waits for never does. */
  mayFail?: boolean
}

/** An analysis that somebody asked for: of a day before its session, or of open trades. */
export interface OrderedAnalysis extends Ordered {
  day?: number
  positions?: Position[]
}

function progressOf(world: World, { id, startedAt, mayFail }: Ordered): AnalysisRun {
  const passed = world.time() - startedAt
  if (passed < WAITS) return { status: 'pending' }
  if (passed < WAITS + RUNS) return { status: 'processing' }
  const tokens = Math.round(between(chance(world.seed, id, 31), 4_000, 22_000))
  const took = { time_consumed_ms: RUNS, token_consumed: tokens, cost: tokens * 0.000_000_28 }
  return mayFail && chance(world.seed, id, 32) < FAILS
    ? { status: 'failed', error_message: 'The model gave no answer that could be read.', ...took }
    : { status: 'completed', ...took }
}

/** A forecast for an index, made before the day began: near what the index then did, and sometimes off. */
function forecastOf(world: World, index: Index, day: number) {
  const place = INDICES.indexOf(index)
  const guess = (key: number) => chance(world.seed, day, place, key)
  const opening = world.prices.index(index, sessionStart(day))
  const closing = world.prices.index(index, sessionEnd(day))
  const middle = (opening + closing) / 2
  const width = middle * between(guess(41), 0.003, 0.009)
  const hasRisen = closing > opening
  const isRight = guess(42) < 0.65
  const isRising = isRight ? hasRisen : !hasRisen
  const confidence = Math.round(between(guess(43), 52, 88))
  return {
    bias: isRising ? 'CE' : 'PE',
    low: money(middle - width),
    high: money(middle + width),
    confidence,
  }
}

function marketsOf(world: World, day: number, key: string | null): MarketForecast[] {
  return ANALYSED.filter((index) => !key || index.key === key)
    .map((index) => ({ index, forecast: forecastOf(world, index, day) }))
    .sort((one, other) => other.forecast.confidence - one.forecast.confidence)
    .map(({ index, forecast: { bias, low, high, confidence } }, place) => ({
      key: index.key,
      name: index.name,
      rank: place + 1,
      ce_pe_bias: bias,
      expected_low: low,
      expected_high: high,
      ce_confidence_pct: bias === 'CE' ? confidence : 100 - confidence,
      pe_confidence_pct: bias === 'PE' ? confidence : 100 - confidence,
      confidence_pct: confidence,
      reasoning: `${index.name} closed near its ${bias === 'CE' ? 'high' : 'low'} on the day before, and the first prices abroad point the same way. Beyond ${bias === 'CE' ? high : low} the move would be unusual.`,
    }))
}

/** The analyses of market days, newest first. */
function sessionRuns(world: World): (Ordered & { day: number })[] {
  const usual = tradingDaysUpTo(dayNumber(world.time()), DAYS).map((day) => ({
    id: day,
    day,
    startedAt: sessionStart(day) - BEFORE_OPENING,
    model: MODEL,
    mayFail: true,
  }))
  const ordered = world.analyses.flatMap(({ day, ...run }) => (day === undefined ? [] : [{ ...run, day }]))
  return [...usual, ...ordered].sort((one, other) => other.day - one.day || other.startedAt - one.startedAt)
}

export const openSessions = (world: World, market: string | null): OpenSessionRun[] =>
  sessionRuns(world).map((run) => {
    const progress = progressOf(world, run)
    const isDone = progress.status === 'completed'
    const markets = isDone ? marketsOf(world, run.day, market) : []
    const [best] = markets
    return {
      session_date: dayText(run.day),
      ...progress,
      model: run.model,
      market_data: isDone ? markets : null,
      overall_recommendation: best
        ? `${best.name} promises most today. Trade ${best.ce_pe_bias} there, and keep the others small until the first hour has passed.`
        : null,
      updated_at: isoText(Math.min(world.time(), endOf(run))),
    }
  })

export const liveIndices = (world: World): LiveIndex[] =>
  ANALYSED.map((index) => {
    const { ltp, netChange, dayHigh, dayLow } = quoteOf(world, index)
    const before = Number(ltp) - Number(netChange)
    return {
      key: index.key,
      name: index.name,
      current_price: ltp,
      high: dayHigh,
      low: dayLow,
      change_pct: money((Number(netChange) / before) * 100),
      updated_at: isoText(world.time()),
    }
  })

/** The analyses of trades, newest first. */
export const tradeAnalyses = (world: World): TradeAnalysis[] =>
  world.analyses
    .flatMap(({ positions, ...run }) => (positions ? [{ ...run, positions }] : []))
    .map(({ positions, ...run }) => {
      const progress = progressOf(world, run)
      return {
        id: run.id,
        created_at: isoText(run.startedAt),
        ...progress,
        result_data: progress.status === 'completed' ? { formatted: adviceOn(world, positions, endOf(run)) } : null,
      }
    })
    .reverse()

function adviceFor(pnl: number, confidence: number): { action: string; reason: string } {
  if (pnl > 0) {
    return { action: 'hold', reason: 'The trend that it was bought in goes on, and the gain is still growing.' }
  }
  if (confidence > 75) {
    return {
      action: 'sell_now',
      reason: 'The price has turned for more than ten minutes and volume fades. Little speaks for a recovery.',
    }
  }
  return {
    action: 'watch_for_early_sell',
    reason: 'The price rests near its low. Another fall would be the sign to sell.',
  }
}

/** Advice on open positions by their results at that time: later prices don't change it. */
function adviceOn(world: World, positions: readonly Position[], time: number) {
  const byContract = new Map(positions.map((position) => [position.contract.id, position]))
  const recommendations = [...byContract.values()].map((position): Recommendation => {
    const pnl = pnlAt(position, world.prices, time)
    const confidence = money(between(chance(world.seed, position.id, 51), 55, 93))
    const { action, reason } = adviceFor(pnl, confidence)
    return {
      derivative_name: contractName(position.contract),
      rating: confidence > 80 ? 'high' : confidence > 65 ? 'medium' : 'low',
      reason,
      confidence_pct: confidence,
      action,
    }
  })
  const count = (action: string) => recommendations.filter((one) => one.action === action).length
  return {
    summary: {
      hold: count('hold'),
      watch_for_early_sell: count('watch_for_early_sell'),
      sell_now: count('sell_now'),
    },
    recommendations,
  }
}

/** The days whose analysis has succeeded. */
export function analysedDays(world: World): Set<number> {
  const done = sessionRuns(world).filter((run) => progressOf(world, run).status === 'completed')
  return new Set(done.map(({ day }) => day))
}

/** Compares a trade with the forecast for its index on the day when it was opened. */
export function checkedTrade(world: World, position: Position, days: ReadonlySet<number>) {
  const { id, bot, contract, openedAt } = position
  const day = dayNumber(openedAt)
  const found = days.has(day) && ANALYSED.includes(contract.index)
  const { bias, low, high } = forecastOf(world, contract.index, day)
  const level = world.prices.index(contract.index, openedAt)
  const isSameType = found && contract.type === bias
  const isInRange = found && level >= low && level <= high
  const pnl = pnlAt(position, world.prices, world.time())
  return {
    id,
    derivative: { name: contractName(contract) },
    market: { name: contract.index.name, key: contract.index.key },
    user: { name: world.person(bot.userId)?.name },
    bot: { name: bot.name },
    totalPNL: pnl,
    isProfit: pnl > 0,
    isLoss: pnl < 0,
    openAtDate: dayText(day),
    aiReport: found ? { found, cePeBias: bias, expectedLow: low, expectedHigh: high } : { found },
    check: { passed: isSameType && isInRange, isSameType, isInRange },
  }
}
