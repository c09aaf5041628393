import { pathCall } from '@/app/pathCall'
import { recordsOf } from '@/shared/answers/rows'
import type { AnalysisOrder, OpenSessionRun, TradeAnalysis } from '@/types/analyses'

export type AnalysisKind = 'open-session-analysis' | 'trade-ai-analysis'

/**
 * Tells whether an analysis is still being made, whoever ordered it. The newest ones are on the first page, which the
 * screen may not show.
 */
export async function isOneUnderWay(kind: AnalysisKind): Promise<boolean> {
  const { data } = await pathCall(`GET /admin/${kind}`, { query: { page: 1, per_page: 10 } })
  return recordsOf<OpenSessionRun | TradeAnalysis>(data).some(({ status }) =>
    ['pending', 'processing'].includes(status),
  )
}

/** The service may answer only once the analysis is done. In milliseconds. */
const RUN_TIMEOUT = 10 * 60_000

export const startAnalysis = (kind: AnalysisKind, data: AnalysisOrder) =>
  pathCall(`POST /admin/${kind}/run`, { body: { data }, timeout: RUN_TIMEOUT })
