import { pathCall } from '@/app/pathCall'
import { logFailure } from '@/shared/answers/failures'
import { recordsOf } from '@/shared/answers/rows'
import type { AnalysisOrder, OpenSessionRun, TradeAnalysis } from '@/types/analyses'

export type AnalysisKind = 'open-session-analysis' | 'trade-ai-analysis'

/**
 * Tells whether an analysis is still being made, whoever ordered it. The newest ones are on the first page, which the
 * screen may not show. A list that can't be read holds up no order.
 */
export async function isOneUnderWay(kind: AnalysisKind): Promise<boolean> {
  try {
    const { data } = await pathCall(`GET /admin/${kind}`, { query: { page: 1, per_page: 10 } })
    return recordsOf<OpenSessionRun | TradeAnalysis>(data).some(({ status }) =>
      ['pending', 'processing'].includes(status),
    )
  } catch (error) {
    logFailure(error, 'Failed to fetch analyses')
    return false
  }
}

/** The service may answer only once the analysis is done. In milliseconds. */
const RUN_TIMEOUT = 10 * 60_000

export const startAnalysis = (kind: AnalysisKind, data: AnalysisOrder) =>
  pathCall(`POST /admin/${kind}/run`, { body: { data }, timeout: RUN_TIMEOUT })
