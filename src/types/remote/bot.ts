import type { ActionAnswer, DateScope, Numeric } from '../api'
import type {
  Bot,
  BotListStats,
  BotModification,
  BotQuickActionAnswer,
  BotSaveAnswer,
  Strategy,
  SuggestedScripts,
} from '../bot'
import type { BotDailyReport, BotTimeLogPoint, MarketDayAnalysis, ProfitabilityBucket } from '../botReports'
import type { BotPnLSeries, BotSnapshotSummary, SnapshotDateGroup } from '../botSnapshot'
import type { MarketType, TimeRange } from '../market'
import type { Trade } from '../trade'
import type { Data, Paged } from './answers'
import type { BotLogMethods } from './botLogs'

/** A period, either by the service's key or by dates written year-month-day. */
export interface PeriodArgs {
  for?: DateScope
  from?: string
  to?: string
}

export interface BotListArgs extends PeriodArgs {
  statusFilter?: string
  isLiveFilter?: string
  safeModeFilter?: string
  botTypeId?: string
  pnlFilter?: string
  idFilter?: Numeric
  /** The number of bots to list. If staff send it, the answer contains the bots of all users. */
  perPage?: number
}

interface BotTradesArgs extends PeriodArgs {
  data: { botId: number }
  page: number
  perPage: number
  derivativeType?: string
  tradeType?: string
  pnlFilter?: string
  tradeStatus?: string
}

interface OfBot {
  data: { botId: number }
}

export interface SnapshotArgs extends Pick<PeriodArgs, 'from' | 'to'> {
  botId?: number
  type?: string
}

export interface BotMethods extends BotLogMethods {
  botList: (body?: BotListArgs) => { data?: Bot[] | null; meta?: { stats?: BotListStats } }
  botShow: (body: { data: { botId: number; for?: DateScope } }) => Data<Bot>
  botTrades: (body: BotTradesArgs) => Paged<Trade>
  /** Changes the bot with the given `id`. Without an `id`, creates one. */
  saveBot: (body: { data: Partial<Bot> }) => BotSaveAnswer
  duplicateBot: (body: { data: { botId: number; name: string } }) => BotSaveAnswer
  /** `confirm` is the name of the bot, which the user has typed. */
  deleteBot: (body: { data: { id: number; confirm: string } }) => ActionAnswer
  botQuickAction: (body: { data: { botId: number; action: string } }) => BotQuickActionAnswer
  botSuggestedScripts: (body: OfBot) => Data<SuggestedScripts>
  /** Lists changes to the bot's settings, newest first. */
  botModifications: (body: { data: { botId: number; limit: number } }) => Data<BotModification[]>
  botDailyReports: (body: OfBot) => Data<BotDailyReport[]>
  botTimeLogs: (body: { data: { botId: number; timeRange: TimeRange } }) => Data<BotTimeLogPoint[]>
  botDayOfWeekProfitability: (body: OfBot) => Data<ProfitabilityBucket[]>
  botMonthDayProfitability: (body: OfBot) => Data<ProfitabilityBucket[]>
  botMarketWiseDayAnalysis: (body: OfBot) => Data<MarketDayAnalysis>
  /** Lists the strategies that a bot can run. */
  botAvailableStrategies: () => Data<Strategy[]>
  botMarketTypes: () => Data<MarketType[]>
  botReportSnapshots: (body: SnapshotArgs) => Data<SnapshotDateGroup[]>
  botPnLVsDate: (body: SnapshotArgs) => BotPnLSeries
  botReportSnapshotsSummary: (body: SnapshotArgs) => { bots?: BotSnapshotSummary[] }
  botReportSnapshotDetails: (body: { snapshotId: number }) => { id?: number; botId?: number; botName?: string }
}
