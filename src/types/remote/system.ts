import type { MarketTimeLogSeries, TimeRange } from '../market'
import type { AppStatus, FeatureFlags, VersionInfo } from '../system'
import type { Data } from './answers'

export interface SystemMethods {
  /** Answered without a session, too. */
  getAppStatus: () => Data<AppStatus>
  /** Answered without a session, too. Flags that are missing have the client's defaults. */
  getFeatureFlags: () => Data<{ flags?: Partial<FeatureFlags> }>
  getVersionInfo: () => Data<VersionInfo>
  getMarketTimeLogs: (body: {
    data: { scripts: string[]; timeRange: TimeRange }
  }) => Data<Record<string, MarketTimeLogSeries>>
}
