import type {
  CloseConditionStat,
  ConfigSuggestion,
  LogContentInsights,
  TradeLogAnalysisReport,
} from '@/types/tradeLogReport'
import { dayNumber } from './calendar'
import { closingOf, type Closing } from './closeReasons'
import { contractName } from './contracts'
import { bucketOf, isOpen, percentOf, sumOf } from './figures'
import { groupBy } from './groupBy'
import { figuresAt, investedIn, pnlAt, type Position } from './positions'
import { chance, money } from './random'
import { trendAt } from './seenByBot'
import { hopeOf, logsOf, TARGET } from './tradeLogs'
import type { World } from './world'

/** The share of first and last notes that were never written down. */
const LOST = 0.04

interface Logged {
  position: Position
  pnl: number
  types: Set<string>
  hasOpen: boolean
  hasClose: boolean
  closing?: Closing
  /** The best gain, as a multiple of the trade's target profit. */
  reached: number
}

function loggedOf(world: World, position: Position): Logged {
  const { id, closedAt, bot } = position
  const wanted = (investedIn(position) * Number(bot.minProfitPercentage)) / 100
  return {
    reached: hopeOf(world, position).best / wanted,
    position,
    pnl: pnlAt(position, world.prices, world.time()),
    types: new Set(logsOf(world, position).map(({ type = '' }) => type)),
    hasOpen: chance(world.seed, id, 21) >= LOST,
    hasClose: closedAt !== null && chance(world.seed, id, 22) >= LOST,
    closing: closedAt === null ? undefined : closingOf(world, position, closedAt, TARGET),
  }
}

const averageOf = (amounts: number[]) => (amounts.length ? money(sumOf(amounts) / amounts.length) : 0)

/** How completely trades were logged, what the logs hold, and how the trades ended. */
export function tradeLogReport(world: World, positions: Position[]): TradeLogAnalysisReport {
  const trades = positions.map((position) => loggedOf(world, position))
  const count = (holds: (trade: Logged) => boolean) => trades.filter(holds).length
  const closed = trades.filter(({ position }) => !isOpen(position))
  const wins = closed.filter(({ pnl }) => pnl > 0)
  const losses = closed.filter(({ pnl }) => pnl < 0)
  const results = (some: Logged[]) => some.map(({ pnl }) => pnl)
  const { capital } = bucketOf(
    world,
    closed.map(({ position }) => position),
  )
  const complete = count(({ hasOpen, hasClose, position }) => hasOpen && (hasClose || isOpen(position)))

  return {
    total_trades: trades.length,
    total_open_trades: trades.length - closed.length,
    total_closed_trades: closed.length,
    log_analysis: {
      total_trades: trades.length,
      with_open_log: count(({ hasOpen }) => hasOpen),
      with_close_log: count(({ hasClose }) => hasClose),
      with_both_logs: count(({ hasOpen, hasClose }) => hasOpen && hasClose),
      without_open_log: count(({ hasOpen }) => !hasOpen),
      without_close_log: count(({ hasClose }) => !hasClose),
      closed_trades_without_close_log: closed.filter(({ hasClose }) => !hasClose).length,
      open_trades_without_open_log: count(({ position, hasOpen }) => isOpen(position) && !hasOpen),
      log_completeness_pct: percentOf(complete, trades.length),
      details: trades.map((trade) => detailOf(world, trade)),
    },
    profit_loss_summary: {
      net_pnl: sumOf(results(closed)),
      total_profit: sumOf(results(wins)),
      total_loss: sumOf(results(losses)),
      win_rate: percentOf(wins.length, closed.length),
      total_closed_trades: closed.length,
      profitable_trades: wins.length,
      loss_trades: losses.length,
      roi_percent: percentOf(sumOf(results(closed)), capital),
      average_profit_per_win: averageOf(results(wins)),
      average_loss_per_loss: averageOf(results(losses)),
      by_bot_type: groupBy(closed, ({ position }) => position.contract.index).map(([index, some]) => {
        const won = some.filter(({ pnl }) => pnl > 0).length
        return {
          bot_type_key: index.key,
          bot_type: index.name,
          trade_count: some.length,
          win_rate: percentOf(won, some.length),
          profitable_count: won,
          loss_count: some.filter(({ pnl }) => pnl < 0).length,
          total_pnl: sumOf(results(some)),
        }
      }),
    },
    log_content_insights: trades.length ? insightsOf(world, trades) : null,
    suggestions: suggestionsOf(closed),
  }
}

function detailOf(world: World, { position, pnl, types, hasOpen, hasClose }: Logged) {
  const { id, bot, contract, isSell, openPrice, closedAt } = position
  const name = contractName(contract)
  return {
    trade_id: id,
    script: name.replaceAll(' ', ''),
    derivative_name: name,
    user_id: bot.userId,
    user_name: world.person(bot.userId)?.name ?? null,
    bot_id: bot.id,
    bot_name: bot.name,
    type: isSell ? 'SELL' : 'BUY',
    open_ltp: openPrice,
    close_ltp: closedAt === null ? null : world.prices.contract(contract, closedAt),
    pnl,
    is_closed: closedAt !== null,
    has_open_log: hasOpen,
    has_close_log: hasClose,
    log_count: types.size - Number(!hasOpen) - Number(closedAt !== null && !hasClose),
  }
}

function insightsOf(world: World, trades: Logged[]): LogContentInsights {
  const opened = trades.filter(({ hasOpen }) => hasOpen).map(({ position }) => position)
  const trends = opened.map(({ contract, openedAt }) => {
    const { up, down } = trendAt((at) => world.prices.index(contract.index, at), openedAt)
    return up === down ? 'flat' : up > down ? 'up' : 'down'
  })
  const distribution = Object.fromEntries(
    ['up', 'down', 'flat'].map((way) => [way, trends.filter((trend) => trend === way).length]),
  )
  const [dominant = 'flat'] = Object.entries(distribution).sort(([, one], [, other]) => other - one)[0] ?? []
  const strikes = opened.map(({ contract, openedAt }) => {
    const level = world.prices.index(contract.index, openedAt)
    return { points: Math.abs(contract.strike - level), share: (Math.abs(contract.strike - level) / level) * 100 }
  })
  const expiries = opened.map(({ contract, openedAt }) => contract.expiryDay - dayNumber(openedAt))
  const withEvent = (type: string) => trades.filter(({ types }) => types.has(type)).length
  const typeCounts = new Map(trades.flatMap(({ types }) => [...types].map((type) => [type, withEvent(type)] as const)))

  return {
    open_logs_analyzed: opened.length,
    entry_trends: { distribution, dominant },
    entry_market: {
      avg_fluctuation_units: averageOf(trends.map((trend) => (trend === 'flat' ? 0 : 1))),
      avg_net_change: averageOf(
        opened.map(({ contract, openedAt }) =>
          money(world.prices.index(contract.index, openedAt) - world.prices.index(contract.index, openedAt - 600_000)),
        ),
      ),
      ce_entries: opened.filter(({ contract }) => contract.type === 'CE').length,
      pe_entries: opened.filter(({ contract }) => contract.type === 'PE').length,
    },
    entry_option_metrics: {
      avg_strike_diff_points: opened.length ? averageOf(strikes.map(({ points }) => points)) : null,
      avg_strike_diff_pct: opened.length ? averageOf(strikes.map(({ share }) => share)) : null,
      avg_expiry_in_days: opened.length ? averageOf(expiries) : null,
      min_expiry_in_days: opened.length ? Math.min(...expiries) : null,
      max_expiry_in_days: opened.length ? Math.max(...expiries) : null,
    },
    close_analysis: closesOf(world, trades),
    event_timeline: {
      hit_half_profit: withEvent('HALF_PROFIT_CROSSED'),
      hit_target_profit: withEvent('TARGET_PROFIT_CROSSED'),
      hit_bot_half_target: trades.filter(({ reached }) => reached >= 0.5).length,
      hit_bot_target: trades.filter(({ reached }) => reached >= 1).length,
      reached_first_loss: withEvent('FIRST_LOSS_REACHED'),
      losing_profit_events: withEvent('LOSING_PROFIT'),
      safe_mode_closes: withEvent('CLOSED_WITH_BOT_SAFE_MODE'),
    },
    profit_to_loss_reversals: {
      trades_in_profit_then_closed_loss: trades.filter(
        ({ types, closing, pnl }) => closing && pnl < 0 && types.has('FIRST_PROFIT_REACHED'),
      ).length,
    },
    event_type_counts: Object.fromEntries(typeCounts),
  }
}

/** Closed trades that have a log, by their result and the direction of the market. */
function closesOf(world: World, trades: Logged[]): LogContentInsights['close_analysis'] {
  const closes = trades.flatMap(({ position, hasClose, closing, pnl }) => {
    if (!hasClose || !closing) return []
    const { up, down } = trendAt(
      (at) => world.prices.index(position.contract.index, at),
      figuresAt(position, world.time()),
    )
    return [{ isProfit: pnl > 0, isUp: up >= down, met: closing.conditions.conditionsMet ?? {} }]
  })
  const profits = closes.filter(({ isProfit }) => isProfit)
  const losses = closes.filter(({ isProfit }) => !isProfit)
  const conditionsOf = (some: typeof closes): CloseConditionStat[] =>
    [...new Set(some.flatMap(({ met }) => Object.keys(met)))]
      .map((condition) => {
        const held = some.filter(({ met }) => met[condition] === true).length
        return { condition, met: held, not_met: some.length - held, met_ratio: percentOf(held, some.length) }
      })
      .sort((one, other) => other.met - one.met)
  const goingUp = (some: typeof closes) => some.filter(({ isUp }) => isUp).length
  return {
    profit_closes: profits.length,
    loss_closes: losses.length,
    profit_closes_where_market_up: goingUp(profits),
    profit_closes_where_market_down: profits.length - goingUp(profits),
    loss_closes_where_market_up: goingUp(losses),
    loss_closes_where_market_down: losses.length - goingUp(losses),
    top_profit_close_conditions: conditionsOf(profits),
    top_loss_close_conditions: conditionsOf(losses),
  }
}

function suggestionsOf(closed: Logged[]): ConfigSuggestion[] {
  const reversed = closed.filter(({ pnl, types }) => pnl < 0 && types.has('HALF_PROFIT_CROSSED')).length
  const unlogged = closed.filter(({ hasClose }) => !hasClose).length
  const suggestions: ConfigSuggestion[] = []
  if (reversed) {
    suggestions.push({
      severity: reversed > closed.length / 20 ? 'high' : 'medium',
      message: `${reversed} trades had half of their target and ended in a loss.`,
      action: 'Let the bots secure a part of the profit once half of the target is reached.',
    })
  }
  if (unlogged) {
    suggestions.push({
      severity: 'low',
      message: `${unlogged} closed trades have no CLOSE log.`,
      action: 'Look at the queue that writes trade logs at the time of these trades.',
    })
  }
  return suggestions
}
