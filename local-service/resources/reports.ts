import type { ReportPaths } from '@/types/remote/paths/reports'
import type { ReportKey, Reports } from '@/types/report'
import { botPerformance } from '../world/botPerformance'
import type { BotRecord } from '../world/bots'
import { dayNumber } from '../world/calendar'
import { calendarStats } from '../world/calendarStats'
import { marketTrades, outcomesOf } from '../world/marketTrades'
import { capitalGrowth } from '../world/capitalGrowth'
import { derivativeRanges } from '../world/derivativeRanges'
import { dailyPnl } from '../world/dailyPnl'
import { openedIn } from '../world/figures'
import { performanceOverview } from '../world/performanceOverview'
import { periodOf, type Period } from '../world/periods'
import type { Position } from '../world/positions'
import { tradeLogReport } from '../world/tradeLogReport'
import { staffTradeAnalysis, tradeAnalysis } from '../world/tradeAnalysis'
import { userStatistics } from '../world/userStatistics'
import type { World } from '../world/world'
import type { Call } from '../http/context'
import type { ServesPaths } from '../http/pathRoutes'
import { notFound } from '../http/refusal'
import { isAskedIn, marketTradeReport } from './marketTradeReport'

/** The trades that a report is about. */
interface Scope {
  call: Call
  bots: BotRecord[]
  /** All trades of these bots, whenever they were opened. */
  ever: Position[]
  period: Period
}

/** For each report, the function that makes it. `positions` are the trades of the requested period. */
type Told = {
  [Key in ReportKey]?: (world: World, positions: Position[], scope: Scope) => Reports[Key]
}

/** The reports that users and staff get alike. */
const common = {
  'daily-pnl': dailyPnl,
  'performance-overview': performanceOverview,
  'capital-growth': capitalGrowth,
  'bot-performance': (world, positions, { bots }) => botPerformance(world, positions, bots),
} satisfies Told

const isLive = (position: Position) => position.isLive

/** The users' reports. */
const reports: Told = {
  ...common,
  'trade-analysis': tradeAnalysis,
  'calendar-stats': (world, positions, { call: { args } }) => {
    const market = args.text('market')
    const own = positions.filter(({ contract }) => !market || contract.index.key === market)
    return calendarStats(world, own, args.text('month'))
  },
  'user-statistics': (world, positions, { call }) => userStatistics(world, positions, call.user),
  'brenlo-dashboard': (world, _, { ever, period }) =>
    marketTrades(world, outcomesOf(world, ever.filter(isLive)), period),
}
/** The staff's reports. Some have the same key as a users' report, and other contents. */
const staffReports: Told = {
  ...common,
  'trade-analysis': staffTradeAnalysis,
  'derivative-max-min': derivativeRanges,
  'trade-log-analysis': (world, positions, { call: { args } }) =>
    tradeLogReport(world, positions.filter(isAskedIn(args))),
  'brenlo-dashboard': (world, _, { call: { args }, ever }) => marketTradeReport(world, ever, args),
}

const isKey = (all: Told, key: string): key is ReportKey => Object.hasOwn(all, key)

function answer(all: Told, key: string, call: Call, userId: number | null) {
  const report = isKey(all, key) ? all[key] : undefined
  if (!report) throw notFound(`Report "${key}"`)
  const { world, args } = call
  const period = periodOf(
    dayNumber(world.time()),
    args.text('dateFor'),
    args.text('tradeDateFrom'),
    args.text('tradeDateTo'),
  )
  const botId = args.number('botId')
  const isAsked = (bot: BotRecord) => (botId === null || bot.id === botId) && (userId === null || bot.userId === userId)
  const ever = [...world.positions.values()].filter(({ bot }) => isAsked(bot))
  return report(world, openedIn(ever, period), { call, ever, period, bots: world.bots.filter(isAsked) })
}

export const reportPaths: ServesPaths<keyof ReportPaths> = {
  'GET /reports': () => ({ reports: Object.keys(reports).map((key) => ({ key })) }),
  'GET /reports/:key': (call) => answer(reports, call.at.key, call, call.user.id),
  'GET /admin/reports/:key': (call) => answer(staffReports, call.at.key, call, call.args.number('userId')),
}
