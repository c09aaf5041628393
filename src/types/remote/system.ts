import type { MarketTimeLogSeries, TimeRange } from '../market'
import type { AppStatus, FeatureFlags, VersionInfo } from '../system'
import type { Data } from './answers'

export interface SystemMethods {
  /** Answered to everybody, signed in or not. */
  getAppStatus: () => Data<AppStatus>
  /** The same. Only the flags that differ from the client's defaults need to be told. */
  getFeatureFlags: () => Data<{ flags?: Partial<FeatureFlags> }>
  getVersionInfo: () => Data<VersionInfo>
  getMarketTimeLogs: (body: {
    data: { scripts: string[]; timeRange: TimeRange }
  }) => Data<Record<string, MarketTimeLogSeries>>
}
