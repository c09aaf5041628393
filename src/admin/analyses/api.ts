import { pathCall } from '@/app/pathCall'
import { recordsOf } from '@/shared/answers/rows'
import type { AnalysisOrder, OpenSessionRun, TradeAnalysis } from '@/types/analyses'

export type AnalysisKind = 'open-session-analysis' | 'trade-ai-analysis'

/** Whoever has ordered it, and whatever page of them is shown. */
export async function isOneUnderWay(kind: AnalysisKind): Promise<boolean> {
  const { data } = await pathCall(`GET /admin/${kind}`, { query: { page: 1, per_page: 10 } })
  return recordsOf<OpenSessionRun | TradeAnalysis>(data).some(({ status }) =>
    ['pending', 'processing'].includes(status),
  )
}

/** A run may answer only once it is through. */
const RUN_TIMEOUT = 10 * 60_000

export const startAnalysis = (kind: AnalysisKind, data: AnalysisOrder) =>
  pathCall(`POST /admin/${kind}/run`, { body: { data }, timeout: RUN_TIMEOUT })
