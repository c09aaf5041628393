import { serviceAddress } from '@/app/config'
import { http } from '@/app/http'
import { accepted } from '@/shared/failures'
import type { PageMeta } from '@/types/api'

export type AnalysisKind = 'open-session-analysis' | 'trade-ai-analysis' | 'trade-ai-report-check'

interface Answer<Row> {
  success?: boolean
  data?: Row[] | null
  meta?: PageMeta
}

const addressOf = (kind: AnalysisKind) => serviceAddress(`/api/v1/admin/${kind}`)

export async function fetchAnalyses<Row, Extra = object>(
  kind: AnalysisKind,
  params: Record<string, unknown>,
  path = '',
) {
  const { data } = await http.get<Answer<Row> & Extra>(addressOf(kind) + path, { params })
  return accepted(data)
}

/** A run may answer only once it is through. */
const RUN_TIMEOUT = 10 * 60_000

export interface AnalysisOrder {
  date?: string
  user_ids?: string
  bot_ids?: string
  derivative_ids?: string
  models?: string
  max_retries?: number | string
}

export const startAnalysis = async (kind: AnalysisKind, data: AnalysisOrder) =>
  (await http.post<unknown>(`${addressOf(kind)}/run`, { data }, { timeout: RUN_TIMEOUT })).data
