import { ref, shallowRef, type Ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { logFailure } from '@/shared/answers/failures'
import { isRecord } from '@/shared/answers/rows'
import { MARKET_INDICES } from '@/shared/catalogues/markets'
import type { MarketKey, MarketTimeLogSeries, TimeRange } from '@/types/market'
import { busyFlag } from './busyFlag'

type SeriesMap = Record<string, MarketTimeLogSeries>

/**
 * Returns the names by which the series of an index is found, since quotes and screens label the indices differently.
 */
function aliasesOf(key: MarketKey): string[] {
  const { name, label, symbol } = MARKET_INDICES[key]
  return key === 'sensex' ? ['Sensex', symbol, label] : [name, symbol, label]
}

/** The indices by the names that the service has for their series. */
export const INDEX_SERIES = { nifty: 'nifty_50', bankNifty: 'bank_nifty', sensex: 'sensex' } as const

function aliasesOfLabel(label: string): string[] {
  const upper = label.toUpperCase()
  if (upper.includes('NIFTY') && !/BANK|FIN|MID/.test(upper)) return aliasesOf('nifty_50')
  if (upper.includes('BANK')) return aliasesOf('bank_nifty')
  return upper.includes('SENSEX') ? aliasesOf('sensex') : []
}

/** Holds the indices' price series for the session store. They are the same for everybody and outlive a session. */
export function useIndexSeries(isSignedIn: Ref<boolean>) {
  const marketTimeLogs = shallowRef<SeriesMap>({})
  const marketTimeLogsLoading = ref(false)
  const whileLoading = busyFlag(marketTimeLogsLoading)
  let newestRequest = 0

  async function answerTo<T>(request: () => Promise<T>, what: string): Promise<T | undefined> {
    try {
      return await whileLoading(request)
    } catch (error) {
      logFailure(error, `Error fetching ${what}:`)
      return undefined
    }
  }

  async function fetchMarketIndexTimeLogs(timeRange: TimeRange = '15min'): Promise<SeriesMap> {
    if (!isSignedIn.value) return {}
    const own = ++newestRequest
    const body = await answerTo(
      () => remoteCall('users', 'getMarketIndexTimeLogs', { data: { timeRange } }),
      'market index time logs',
    )
    if (body === undefined) return {}
    if (own !== newestRequest) return marketTimeLogs.value

    const found = indexSeriesIn(body)
    const held = { ...marketTimeLogs.value }
    for (const [name, key] of Object.entries(INDEX_SERIES)) {
      const series = found[name]
      if (isSeries(series)) for (const alias of aliasesOf(key)) held[alias] = series
    }
    marketTimeLogs.value = held
    return held
  }

  async function fetchMarketTimeLogs(scripts: string[], timeRange: TimeRange = '15min'): Promise<SeriesMap> {
    if (!isSignedIn.value || !scripts.length) return {}
    const body = await answerTo(
      () => remoteCall('system', 'getMarketTimeLogs', { data: { scripts, timeRange } }),
      'market time logs',
    )
    if (!isRecord(body?.data)) return {}
    const held = { ...marketTimeLogs.value }
    for (const [key, series] of Object.entries(body.data)) {
      if (!isSeries(series)) continue
      held[key] = series
      if (!series.label) continue
      held[series.label] = series
      for (const alias of aliasesOfLabel(series.label)) held[alias] = series
    }
    marketTimeLogs.value = held
    return body.data
  }

  const getMarketTimeLogs = (key: string): MarketTimeLogSeries | undefined => marketTimeLogs.value[key]

  return { marketTimeLogs, marketTimeLogsLoading, fetchMarketIndexTimeLogs, fetchMarketTimeLogs, getMarketTimeLogs }
}

/** Tells whether there is a series: the service may have nothing for an index. */
const isSeries = (series: unknown): series is MarketTimeLogSeries => isRecord(series)

function indexSeriesIn(body: unknown): Record<string, unknown> {
  if (!isRecord(body)) return {}
  if (isRecord(body.data)) return isRecord(body.data.data) ? body.data.data : body.data
  return body
}
