import { pathCall } from '@/app/pathCall'
import { toNumber } from '@/shared/formats/formatters'

export interface RawLogs {
  /** In the order in which they are to be printed. */
  lines: readonly string[]
  /** How many lines the service holds. */
  total: number
}

export const noLines: RawLogs = { lines: [], total: 0 }

const MOST_LINES = 350

/** Fetches the latest lines that the service has recorded for a bot. */
export async function fetchRawLogs(botId: number): Promise<RawLogs> {
  const { data, meta } = await pathCall('GET /bot/:id/raw-logs', { at: { id: botId }, query: { limit: MOST_LINES } })
  if (!Array.isArray(data)) return noLines
  return { lines: data.map(String), total: toNumber(meta?.total, data.length) }
}
