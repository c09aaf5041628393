import { percentOf, toNumber } from '@/shared/formats/formatters'
import { isRecord } from '@/shared/answers/rows'
import { like, rowsLike } from '../widgets/reportAnswer'
import type { Notification } from '@/types/notification'

const isNumber = (value: unknown) => typeof value === 'number'
const isText = (value: unknown) => typeof value === 'string'

const RESULT = {
  profit_loss: 0,
  invested_capital: 0,
  gross_profit_loss: 0,
  broker_charges: 0,
  pnl_percentage_on_invest: 0,
}
const COUNTS = { total: 0, profit: 0, loss: 0, neutral: 0, open: 0 }
const BOT = { id: '', name: '', profit_ratio: 0, trade_count: 0, net_profit: 0, net_profit_percentage: 0 }

/** Reads the result of a day from a notification's details; null if they are incomplete. */
export function dailyReportIn(data: Notification['data']) {
  if (!data || !isText(data.type) || !isText(data.date)) return null
  const { net_pnl_report: result, trade_counts: counts } = data
  if (!isRecord(result) || !isNumber(result.invested_capital) || !isNumber(result.profit_loss)) return null
  if (!isRecord(counts) || !isNumber(counts.total)) return null
  const trades = like(COUNTS, counts)
  const ownRate = percentOf(trades.profit, trades.total)
  return {
    date: String(data.date),
    result: like(RESULT, result),
    winRate: toNumber(result.win_rate, ownRate),
    trades,
    topBots: rowsLike(BOT, data.top_bots).slice(0, 3),
    worstBots: rowsLike(BOT, data.worst_bots).slice(0, 2),
  }
}

export type DailyPnlReportData = NonNullable<ReturnType<typeof dailyReportIn>>

const BOT_DAY = {
  netProfitAndLoss: 0,
  totalInvest: 0,
  tradeCount: 0,
  profitTradeCount: 0,
  lossTradeCount: 0,
}

function botDayIn(report: unknown) {
  const isTold = (name: string) => isRecord(report) && report[name] !== undefined && report[name] !== null
  if (!isRecord(report) || !['netProfitAndLoss', 'totalInvest', 'tradeCount'].some(isTold)) return null
  const day = like(BOT_DAY, report)
  const ownRate = percentOf(day.profitTradeCount, day.tradeCount)
  return { ...day, winRate: toNumber(report.tradeProfitAndLossRation, ownRate) }
}

/** Reads from a notification's details why a bot has stopped for the day; null if they are incomplete. */
export function safeModeIn(data: Notification['data']) {
  if (!data || !isText(data.type) || !isText(data.bot_name) || !isText(data.timestamp)) return null
  if (!isNumber(data.bot_id) || !isNumber(data.target_profit) || typeof data.telegram_sent !== 'boolean') return null
  return {
    botId: Number(data.bot_id),
    botName: String(data.bot_name),
    targetProfit: Number(data.target_profit),
    timestamp: String(data.timestamp),
    telegramSent: data.telegram_sent,
    day: botDayIn(data.bot_report),
  }
}

export type SafeModeNotificationData = NonNullable<ReturnType<typeof safeModeIn>>
