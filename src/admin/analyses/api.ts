import { pathCall } from '@/app/pathCall'
import type { AnalysisOrder, AnalysisRun } from '@/types/analyses'

export type AnalysisKind = 'open-session-analysis' | 'trade-ai-analysis'

export async function fetchNewest(kind: AnalysisKind): Promise<readonly AnalysisRun[]> {
  return (await pathCall(`GET /admin/${kind}`, { query: { page: 1, per_page: 10 } })).data ?? []
}

/** A run may answer only once it is through. */
const RUN_TIMEOUT = 10 * 60_000

export const startAnalysis = (kind: AnalysisKind, data: AnalysisOrder) =>
  pathCall(`POST /admin/${kind}/run`, { body: { data }, timeout: RUN_TIMEOUT })
