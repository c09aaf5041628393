import type { BotRecord } from './bots'
import { dayNumber, isoText, shortDate } from './calendar'
import { bucketOf, isOpen, openedIn } from './figures'
import { groupBy } from './groupBy'
import { notify } from './notices'
import { FLAT_FEE } from './positions'
import { money } from './random'
import type { World } from './world'

const figuresOfBot = (world: World, bot: BotRecord, day: number) =>
  bucketOf(world, openedIn(world.positionsOfBot(bot), { from: day, to: day }))

/** Notifies the owner that a bot has reached its target for the day. */
export function tellTargetReached(world: World, bot: BotRecord, at: number, given = {}): void {
  const { capital, totalPnL, ...counts } = figuresOfBot(world, bot, dayNumber(at))
  notify(world, bot.userId, {
    title: `${bot.name} is in safe mode`,
    message: 'Its profit target was reached.',
    channel_type: 'bot',
    channel_name: 'Bots',
    data: {
      type: 'safe_mode',
      bot_id: bot.id,
      bot_name: bot.name,
      target_profit: Math.floor(counts.totalPnLInPercentage),
      timestamp: isoText(at),
      telegram_sent: false,
      bot_report: {
        netProfitAndLoss: totalPnL,
        totalInvest: capital,
        tradeCount: counts.totalTrades,
        profitTradeCount: counts.positiveTradeCount,
        lossTradeCount: counts.negativeTradeCount,
        tradeProfitAndLossRation: counts.win_rate,
      },
    },
    ...given,
  })
}

/** Sends a user the figures of a day on which their bots have traded. */
export function tellDailyReport(world: World, userId: number, day: number, given = {}): void {
  const positions = openedIn(world.positionsOf(userId), { from: day, to: day })
  if (!positions.length) return
  const { capital, totalPnL, ...counts } = bucketOf(world, positions)
  const charges = money(FLAT_FEE * positions.length)
  const bots = groupBy(positions, ({ bot }) => bot)
    .map(([{ id, name }, own]) => {
      const result = bucketOf(world, own)
      return {
        id,
        name,
        profit_ratio: result.win_rate,
        trade_count: result.totalTrades,
        net_profit: result.totalPnL,
        net_profit_percentage: result.totalPnLInPercentage,
      }
    })
    .sort((one, other) => other.net_profit - one.net_profit)
  notify(world, userId, {
    title: 'Daily P&L Report',
    message: `Your result of ${shortDate(day)}.`,
    channel_type: 'trade',
    channel_name: 'Trades',
    data: {
      type: 'daily_pnl_report',
      date: shortDate(day),
      net_pnl_report: {
        profit_loss: totalPnL,
        invested_capital: capital,
        gross_profit_loss: money(totalPnL + charges),
        broker_charges: charges,
        win_rate: counts.win_rate,
        pnl_percentage_on_invest: counts.totalPnLInPercentage,
      },
      trade_counts: {
        total: counts.totalTrades,
        profit: counts.positiveTradeCount,
        loss: counts.negativeTradeCount,
        neutral: counts.totalTrades - counts.positiveTradeCount - counts.negativeTradeCount,
        open: positions.filter(isOpen).length,
      },
      top_bots: bots.filter(({ net_profit }) => net_profit > 0).slice(0, 3),
      worst_bots: bots
        .filter(({ net_profit }) => net_profit < 0)
        .slice(-2)
        .reverse(),
    },
    ...given,
  })
}
