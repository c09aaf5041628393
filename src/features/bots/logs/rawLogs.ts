import { http } from '@/app/http'
import { serviceAddress } from '@/app/config'
import { accepted } from '@/shared/failures'
import { toNumber } from '@/shared/formatters'

export interface RawLogs {
  /** In the order in which they are to be printed. */
  lines: readonly string[]
  /** How many the service holds. */
  total: number
}

export const noLines: RawLogs = { lines: [], total: 0 }

const MOST_LINES = 350

/** The latest lines that the service has recorded for a bot. */
export async function fetchRawLogs(botId: number): Promise<RawLogs> {
  const address = serviceAddress(`/api/v1/bot/${botId}/raw-logs`)
  const answer = await http.get<{ data?: unknown; meta?: { total?: unknown } }>(address, {
    params: { limit: MOST_LINES },
  })
  const { data, meta } = accepted(answer.data)
  if (!Array.isArray(data)) return noLines
  return { lines: data.map(String), total: toNumber(meta?.total, data.length) }
}
