import type { ReportCheckCounts } from '@/types/analyses'
import type { AnalysisPaths } from '@/types/remote/paths/analyses'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { check } from '../http/refusal'
import { analysedDays, checkedTrade, liveIndices, openSessions, tradeAnalyses } from '../world/analyses'
import { dayNumber, isTradingDay, parseDay } from '../world/calendar'
import { isOpen } from '../world/figures'
import { latestRations, rationLogs, rationStatistics } from '../world/marketRations'
import { pageOf, selected } from './lists'

const idsIn = ({ args }: Call, key: string) =>
  new Set((args.text(key) ?? '').split(',').flatMap((id) => Number(id) || []))

function orderTradeAnalysis(call: Call): void {
  const { world, args } = call
  const users = idsIn(call, 'user_ids')
  const bots = idsIn(call, 'bot_ids')
  const contracts = idsIn(call, 'derivative_ids')
  const positions = [...world.positions.values()].filter(
    (position) =>
      isOpen(position) &&
      (users.has(position.bot.userId) || bots.has(position.bot.id) || contracts.has(position.contract.id)),
  )
  check({ user_ids: !positions.length && 'No open trade fits these ids.' })
  world.analyses.push({ id: world.nextId(), startedAt: world.time(), model: args.text('models') ?? '', positions })
}

function orderSessionAnalysis({ world, args }: Call): void {
  const today = dayNumber(world.time())
  const asked = parseDay(args.text('date') ?? '')
  // The simulated market may stand at an earlier day than the calendar: a later date then means that day.
  const day = Number.isNaN(asked) ? today : Math.min(asked, today)
  check({ date: !isTradingDay(day) && 'The market was closed on this day.' })
  world.analyses.push({ id: world.nextId(), startedAt: world.time(), model: args.text('models') ?? '', day })
}

function checkedTrades({ world, args }: Call) {
  const from = parseDay(args.text('from') ?? '')
  const to = parseDay(args.text('to') ?? '')
  const positions = selected([...world.positions.values()], args, {
    filters: {
      market_key: ({ contract }, value) => contract.index.key === value,
      option_type: ({ contract }, value) => contract.type === value,
      tradeStatus: (position, value) => (isOpen(position) ? 'open' : 'closed') === value,
      from: ({ openedAt }) => dayNumber(openedAt) >= from,
      to: ({ openedAt }) => dayNumber(openedAt) <= to,
    },
  })
  const days = analysedDays(world)
  return positions.map((position) => checkedTrade(world, position, days)).reverse()
}

type CheckedTrade = ReturnType<typeof checkedTrade>

function countsOf(rows: readonly CheckedTrade[]): ReportCheckCounts {
  const count = (holds: (row: CheckedTrade) => boolean) => rows.filter(holds).length
  const found = (row: CheckedTrade) => row.aiReport.found
  return {
    total: rows.length,
    profit_within_ai: count((row) => row.check.passed && row.isProfit),
    loss_within_ai: count((row) => row.check.passed && row.isLoss),
    profit_out_of_ai: count((row) => found(row) && !row.check.passed && row.isProfit),
    loss_out_of_ai: count((row) => found(row) && !row.check.passed && row.isLoss),
    ai_report_missing: count((row) => !found(row)),
    type_match_positive: count((row) => row.check.isSameType && row.isProfit),
    type_match_negative: count((row) => row.check.isSameType && row.isLoss),
    in_range_positive: count((row) => row.check.isInRange && row.isProfit),
    in_range_negative: count((row) => row.check.isInRange && row.isLoss),
  }
}

/** The models' analyses of market days and trades. */
export const analysisPaths: ServesPaths<keyof AnalysisPaths> = {
  'GET /admin/open-session-analysis': ({ world, args }) => ({
    success: true,
    ...pageOf(openSessions(world, args.text('market_key')), args, 100),
  }),
  'GET /admin/open-session-analysis/live-indices': ({ world }) => ({ success: true, data: liveIndices(world) }),
  'POST /admin/open-session-analysis/run': (call) => {
    orderSessionAnalysis(call)
    return { success: true }
  },
  'GET /admin/trade-ai-analysis': ({ world, args }) => ({ success: true, ...pageOf(tradeAnalyses(world), args, 100) }),
  'POST /admin/trade-ai-analysis/run': (call) => {
    orderTradeAnalysis(call)
    return { success: true }
  },
  'GET /admin/trade-ai-report-check': (call) => {
    const rows = checkedTrades(call)
    return { success: true, ...pageOf(rows, call.args, 100), counts: countsOf(rows) }
  },
  'GET /admin/market-ration-logs': ({ world, args }) => pageOf(rationLogs(world), args, 100),
  'GET /admin/market-ration-logs/stats': ({ world }) => rationStatistics(world),
  'GET /admin/market-ration-logs/today-latest': ({ world }) => latestRations(world),
}
