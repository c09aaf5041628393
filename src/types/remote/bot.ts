import type { ActionAnswer, DateScope, Numeric } from '../api'
import type { Bot, BotListStats, BotQuickActionAnswer, BotSaveAnswer } from '../bot'
import type { BotPnLSeries, BotSnapshotSummary, SnapshotDateGroup } from '../botSnapshot'
import type { MarketType } from '../market'
import type { Trade } from '../trade'
import type { Data, Paged } from './answers'

/** A period: one of the service's own, or dates written year-month-day. */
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

export interface SnapshotArgs extends Pick<PeriodArgs, 'from' | 'to'> {
  botId?: number
  type?: string
}

export interface BotMethods {
  botList: (body?: BotListArgs) => { data?: Bot[] | null; meta?: { stats?: BotListStats } }
  botShow: (body: { data: { botId: number; for?: DateScope } }) => Data<Bot>
  botTrades: (body: BotTradesArgs) => Paged<Trade>
  /** Changes the bot whose `id` is given, or creates one. */
  saveBot: (body: { data: Partial<Bot> }) => BotSaveAnswer
  duplicateBot: (body: { data: { botId: number; name: string } }) => BotSaveAnswer
  /** `confirm` is the bot's name. */
  deleteBot: (body: { data: { id: number; confirm: string } }) => ActionAnswer
  botQuickAction: (body: { data: { botId: number; action: string } }) => BotQuickActionAnswer
  botSuggestedScripts: (body: { data: { botId: number } }) => Data<unknown>
  botMarketTypes: () => Data<MarketType[]>
  botReportSnapshots: (body: SnapshotArgs) => Data<SnapshotDateGroup[]>
  botPnLVsDate: (body: SnapshotArgs) => BotPnLSeries
  botReportSnapshotsSummary: (body: SnapshotArgs) => { bots?: BotSnapshotSummary[] }
  botReportSnapshotDetails: (body: { snapshotId: number }) => { id?: number; botId?: number; botName?: string }
}
