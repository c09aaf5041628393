/** A bot's results as the service recorded them at one time. Money in rupees. */
export interface BotReportSnapshot {
  id: number
  botId: number
  botName?: string | null
  /** Market keys joined by commas. */
  enableMarkets?: string | null
  createdAt: string
  createdAtTime: string
  /** "step" for a record during the day, "daily" for one at its end. */
  type?: string
  netProfitAndLoss: number
  netProfitAndLossInPercentage: number
  tradeCount: number
  profitTradeCount: number
  lossTradeCount: number
  totalInvest: number
  peakInvested?: number
}

export interface SnapshotDateGroup {
  dateKey: string
  date: string
  totalSnapshots?: number | null
  totalBots?: number | null
  snapshots?: BotReportSnapshot[] | null
}

export interface BotPnlPoint {
  /** One of the `dates` of the series. */
  date: string
  netProfitAndLoss: number
  snapshotId: number
}

export interface BotPnLSeries {
  dates?: string[] | null
  bots?: { botId: number; botName: string; pnlData?: BotPnlPoint[] | null }[] | null
}

export interface BotSnapshotSummary extends Pick<
  BotReportSnapshot,
  | 'botId'
  | 'botName'
  | 'enableMarkets'
  | 'netProfitAndLoss'
  | 'peakInvested'
  | 'totalInvest'
  | 'tradeCount'
  | 'profitTradeCount'
  | 'lossTradeCount'
> {
  latestSnapshotId?: number | null
}
