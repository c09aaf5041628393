import { answerData, remoteCall } from '@/app/remoteCall'
import { marketKeyOf } from '@/shared/catalogues/markets'
import { INDEX_SERIES } from '@/stores/indexSeries'
import type { MarketKey, MarketTimeLogSeries, TimeRange } from '@/types/market'
import { pricedPoints } from '../widgets/market/timeLogs'

type SeriesByName = Record<string, MarketTimeLogSeries | null | undefined>
export type SeriesByMarket = Partial<Record<MarketKey, MarketTimeLogSeries>>

/** Loads the indices' prices over the last part of the day. The service has them for some markets only. */
export async function fetchIndexSeries(timeRange: TimeRange): Promise<SeriesByMarket> {
  const body = await remoteCall('users', 'getMarketIndexTimeLogs', { data: { timeRange } })
  return seriesByMarket(answerData(body) ?? {})
}

/**
 * Finds each market's prices. A series' label tells its market; without one its name does. Where two series belong to
 * one market, the one under a known name counts.
 */
export function seriesByMarket(answer: SeriesByName): SeriesByMarket {
  const found: SeriesByMarket = {}
  const named = Object.entries(INDEX_SERIES).map(([name, key]) => [answer[name], key] as const)
  const others = Object.values(answer).map((series) => [series, undefined] as const)
  for (const [series, known] of [...named, ...others]) {
    const key = marketKeyOf(series?.label) ?? known
    if (key && series && pricedPoints(series).length) found[key] ??= series
  }
  return found
}
