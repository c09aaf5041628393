import { ref, shallowRef, type Ref } from 'vue'
import { remoteCall } from '@/app/remoteCall'
import { logFailure } from '@/shared/failures'
import { isRecord } from '@/shared/storedJson'
import type { MarketTimeLogSeries, TimeRange } from '@/types/market'
import { busyFlag } from './busyFlag'

type SeriesMap = Record<string, MarketTimeLogSeries>

/** A series is found by any of these names, since quotes and screens label the indices differently. */
const NIFTY = ['Nifty 50', 'NIFTY', 'NIFTY 50']
const BANK_NIFTY = ['Bank Nifty', 'BANKNIFTY', 'BANK NIFTY']
const SENSEX = ['Sensex', 'SENSEX', 'BSE SENSEX']
const ALIASES: Record<string, string[]> = { nifty: NIFTY, bankNifty: BANK_NIFTY, sensex: SENSEX }

function aliasesOf(label: string): string[] {
  const upper = label.toUpperCase()
  if (upper.includes('NIFTY') && !/BANK|FIN|MID/.test(upper)) return NIFTY
  if (upper.includes('BANK')) return BANK_NIFTY
  return upper.includes('SENSEX') ? SENSEX : []
}

/** The indices' price series as the session store holds them. They are the same for everybody and outlive a session. */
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
    for (const [key, aliases] of Object.entries(ALIASES)) {
      const series = found[key]
      if (series) for (const alias of aliases) held[alias] = series as MarketTimeLogSeries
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
      for (const name of [key, ...(series.label ? [series.label, ...aliasesOf(series.label)] : [])]) held[name] = series
    }
    marketTimeLogs.value = held
    return body.data
  }

  const getMarketTimeLogs = (key: string): MarketTimeLogSeries | undefined => marketTimeLogs.value[key]

  return { marketTimeLogs, marketTimeLogsLoading, fetchMarketIndexTimeLogs, fetchMarketTimeLogs, getMarketTimeLogs }
}

function indexSeriesIn(body: unknown): Record<string, unknown> {
  if (!isRecord(body)) return {}
  if (isRecord(body.data)) return isRecord(body.data.data) ? body.data.data : body.data
  return body
}
