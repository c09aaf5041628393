import type { MarketTimeLogSeries } from '@/types/market'
import type { Call } from '../http/context'
import { INDICES } from '../world/indices'
import { rangeIn } from './lists'
import { seriesOf } from '../world/quotes'
import type { Serves } from '../http/serves'
import { getAppStatus, getFeatureFlags, getVersionInfo } from './appStatus'

function getMarketTimeLogs({ world, args }: Call): { data: Record<string, MarketTimeLogSeries> } {
  const scripts = args.list('scripts') ?? []
  const series = INDICES.filter(({ script }) => scripts.includes(script)).map((index) => [
    index.script,
    seriesOf(world, index, rangeIn(args)),
  ])
  return { data: Object.fromEntries(series) }
}

export const system: Serves<'system'> = {
  getAppStatus: { open: getAppStatus },
  getFeatureFlags: { open: getFeatureFlags },
  getVersionInfo: { open: getVersionInfo },
  getMarketTimeLogs: { nested: getMarketTimeLogs },
}
