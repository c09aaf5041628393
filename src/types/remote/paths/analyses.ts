import type {
  AnalysisOrder,
  LiveIndex,
  OpenSessionRun,
  ReportCheck,
  ReportCheckCounts,
  TradeAnalysis,
} from '../../analyses'
import type { ActionAnswer } from '../../api'
import type { MarketRationLog, RationStatistics } from '../../marketRation'
import type { Data, Paged, PageQuery } from '../answers'

interface ReportCheckQuery extends PageQuery {
  market_key?: string | null
  option_type?: string | null
  tradeStatus?: 'open' | 'closed'
  from?: string | null
  to?: string | null
}

/** Requests about the analyses that AI models make of market days and trades. */
export interface AnalysisPaths {
  'GET /admin/open-session-analysis': (query: PageQuery & { market_key?: string | null }) => Paged<OpenSessionRun>
  'GET /admin/open-session-analysis/live-indices': () => Data<LiveIndex[]>
  'POST /admin/open-session-analysis/run': (order: { data: AnalysisOrder }) => ActionAnswer
  'GET /admin/trade-ai-analysis': (query: PageQuery) => Paged<TradeAnalysis>
  'POST /admin/trade-ai-analysis/run': (order: { data: AnalysisOrder }) => ActionAnswer
  'GET /admin/trade-ai-report-check': (query: ReportCheckQuery) => Paged<ReportCheck> & { counts?: ReportCheckCounts }
  'GET /admin/market-ration-logs': (query: PageQuery) => Paged<MarketRationLog>
  'GET /admin/market-ration-logs/stats': () => RationStatistics
  'GET /admin/market-ration-logs/today-latest': () => Data<MarketRationLog[]> & { count?: number }
}
