import { enabledMarkets } from '@/shared/catalogues/markets'
import {
  compactSteps,
  formatMoney,
  formatNumber,
  formatPercent,
  percentOf,
  toNumber,
} from '@/shared/formats/formatters'
import { formatTime, parseServerTime, TIME_FORMS } from '@/shared/formats/times'
import { gradeOf, signTone, toneOf, type Tone } from '@/shared/formats/tones'
import type { Bot } from '@/types/bot'

const THOUSANDS = compactSteps({ k: 2 })
const LARGE = compactSteps({ Cr: 2, L: 1, K: 1 })
const SHORT_DATE_TIME = { day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit', hour12: true } as const

const fullAmount = (value: unknown) => formatMoney(toNumber(value))
export const compactAmount = (value: unknown) => formatMoney(toNumber(value), { steps: THOUSANDS })
export const compactFigure = (value: unknown) => formatNumber(toNumber(value), { steps: LARGE, decimals: 0 })
const percentage = (value: unknown) => formatPercent(toNumber(value))
const timeOfDay = (time?: string | null) => formatTime(parseServerTime(time), TIME_FORMS.time)

interface Rate {
  text: string
  tone?: Tone
}

const rateOf = (value: unknown): Rate => ({
  text: formatPercent(toNumber(value), { decimals: 1 }),
  tone: gradeOf(toNumber(value), [
    [60, 'profit'],
    [40, 'warn'],
    [-Infinity, 'loss'],
  ]),
})

/** Tells whether a bot is in safe mode. Where the service leaves `isInSafeMode` out, a bot that may not add lots is. */
export const isInSafeMode = (bot: Bot): boolean => bot.isInSafeMode ?? !bot.hasPauseNewLotAdd

const SAFE_MODES: Partial<Record<string, { kind: string; event: string; icon: string }>> = {
  safeMode: { kind: 'Target Achieved', event: 'Profit target hit', icon: 'emoji_events' },
  safeModeLoss: { kind: 'Loss Limit Hit', event: 'Loss target hit', icon: 'shield' },
}
const SWITCHED_BY_HAND = { kind: 'Safe Mode', event: 'Safe mode converted', icon: 'emoji_events' }

/** Tells why an active bot has stopped trading, and since when; null for all others. */
export const safeModeTag = (bot: Bot) => (bot.status ? safeModeState(bot) : null)

/** Tells what put a bot into safe mode, and when; null for a bot that isn't in it. */
export function safeModeState(bot: Bot) {
  if (!isInSafeMode(bot)) return null
  const { kind, event, icon } = SAFE_MODES[bot.safeModeConversionType ?? ''] ?? SWITCHED_BY_HAND
  const since = parseServerTime(bot.safeModeActivatedAt)
  if (!since) return { icon, text: kind, hint: null }
  return { icon, text: `${kind} · ${formatTime(since, SHORT_DATE_TIME)}`, hint: `${event} on ${formatTime(since)}` }
}

export function periodText({ dataPeriodFrom: from, dataPeriodTo: to, dataPeriodDays: days, dataPeriodLabel }: Bot) {
  if (!from) return dataPeriodLabel || 'Overall'
  return to && days != null ? `${from} – ${to} (${days} days)` : from
}

function pnlLabel({ dataPeriodLabel: label }: Bot): string {
  return label && label.toLowerCase() !== 'today' ? `${label.toUpperCase()} P&L` : 'TODAY P&L'
}

/** The bot's result in the period that the list was asked for. */
export function resultOf(bot: Bot) {
  const net = toNumber(bot.netProfitAndLoss)
  const invested = percentage(bot.netProfitAndLossInPercentage)
  const peak = toNumber(bot.todayPeakBudget) > 0 ? percentage(bot.pnlPercentageOnPeakBudget) : null
  return {
    tone: net === 0 ? 'warn' : toneOf(net),
    isGain: net >= 0,
    label: pnlLabel(bot),
    value: fullAmount(net),
    peak,
    invested,
    spoken: peak
      ? `Net P and L: ${peak} on peak budget, ${invested} on invested capital`
      : `Net P and L as percentage of invested capital: ${invested}`,
  }
}

/** How the bot has traded today; null if it hasn't. */
export function todayOf(bot: Bot) {
  const { safeStats: stats } = bot
  if (toNumber(stats?.todayTrades) <= 0) return null
  const open = toNumber(bot.openProfitTradeCount) + toNumber(bot.openLossTradeCount)
  const isCounted = stats?.todayProfitTrades != null
  return {
    peakBudget: toNumber(bot.todayPeakBudget) ? compactFigure(bot.todayPeakBudget) : null,
    invested: compactFigure(stats?.todayInvest ?? bot.totalInvest),
    winRate: rateOf(isCounted ? percentOf(stats.todayProfitTrades, stats.todayTrades) : bot.tradeProfitAndLossRation),
    winIcon: toNumber(bot.tradeProfitAndLossRation) >= 50 ? 'emoji_events' : 'percent',
    trades: stats?.todayTrades ?? 0,
    openTrades: toNumber(bot.openTradeCount),
    wins: stats?.todayProfitTrades ?? bot.profitTradeCount ?? 0,
    losses: stats?.todayLossTrades ?? bot.lossTradeCount ?? 0,
    open: open > 0 ? { ...rateOf(percentOf(bot.openProfitTradeCount, open)), ...openCounts(bot) } : null,
  }
}

const openCounts = ({ openProfitTradeCount: wins, openLossTradeCount: losses }: Bot) => ({
  wins: wins ? `${wins} open` : '—',
  losses: losses ? `${losses} open` : '—',
})

/** The bot's results since it was created; null if the service tells none. */
export function overallOf({ safeStats: stats }: Bot) {
  if (!stats) return null
  const trades = toNumber(stats.overallTrades)
  const wins = toNumber(stats.overallProfitTrades)
  const losses = toNumber(stats.overallLossTrades)
  return {
    pnl: compactAmount(stats.overallProfitAndLoss),
    tone: signTone(stats.overallProfitAndLoss),
    winRate: rateOf(percentOf(wins, trades)),
    trades,
    wins,
    losses,
  }
}

/** Writes the lowest result, usually as a loss. Over several days it may be a gain, too. */
const lowest = (result: unknown): { tone: Tone; value: string } =>
  toNumber(result) > 0
    ? { tone: 'profit', value: formatMoney(result, { sign: 'always' }) }
    : { tone: 'loss', value: `-${formatMoney(toNumber(result), { sign: 'never' })}` }

/**
 * The highest and the lowest result that the bot has gone through. A figure that the service leaves out is left out
 * here.
 */
export function extremesOf(bot: Bot) {
  const { maxProfit, minProfit } = bot
  return [
    maxProfit !== undefined && {
      label: 'MAX PROFIT',
      icon: 'trending_up',
      tone: signTone(maxProfit),
      value: fullAmount(maxProfit),
      share: percentage(bot.maxProfitInPercentage),
      at: bot.maxProfitAt && timeOfDay(bot.maxProfitAt),
    },
    minProfit !== undefined && {
      label: 'MAX LOSS',
      icon: 'trending_down',
      ...lowest(minProfit),
      share: formatPercent(toNumber(bot.minProfitInPercentage), { sign: 'never' }),
      at: bot.minProfitAt && timeOfDay(bot.minProfitAt),
    },
  ].filter((extreme) => extreme !== false)
}

export const marketNames = (bot: Bot): string =>
  enabledMarkets(bot.enableMarkets)
    .map(({ shortName }) => shortName)
    .join(' · ')
