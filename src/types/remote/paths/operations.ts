import type { ActionAnswer } from '../../api'
import type {
  FeedAccessToken,
  FeedActionCount,
  FeedManagerStatus,
  FeedQueueStatistics,
  FeedQueueStatus,
  FeedTokenForm,
  MachineFeedType,
} from '../../marketFeed'
import type { ScheduleDefinition, ScheduleStats } from '../../schedule'
import type { SupervisorStatus } from '../../supervisor'
import type { Data } from '../answers'

export interface SchedulePaths {
  'GET /admin/schedule-manager/stats': () => Data<ScheduleStats>
  /** The list is in `data`, or is the answer itself. */
  'GET /admin/schedule-manager/definitions': () => Data<ScheduleDefinition[]> | ScheduleDefinition[]
  'POST /admin/schedule-manager/sync': () => { output?: string }
  'POST /admin/schedule-manager/definitions/:id/run': () => { exit_code?: number }
}

export interface SupervisorPaths {
  'GET /admin/supervisor/programs': () => SupervisorStatus
  'POST /admin/supervisor/programs/:name/start': () => ActionAnswer
  /** A forced stop needs a reason. */
  'POST /admin/supervisor/programs/:name/stop': (order?: { force: true; reason: string }) => ActionAnswer
}

/** A change to a stored token. Secrets that are left out keep their values. */
type TokenChange = Pick<FeedTokenForm, 'name' | 'is_active'> & { provider_uid: string | null } & Partial<
    Pick<FeedTokenForm, 'access_token' | 'api_key' | 'api_secret'>
  >

/** Requests about the brokers' access tokens that the market feed uses. */
export interface FeedTokenPaths {
  'GET /admin/market-feed-manager/tokens': () => { tokens?: FeedAccessToken[] }
  'POST /admin/market-feed-manager/tokens': (token: FeedTokenForm) => ActionAnswer
  'PUT /admin/market-feed-manager/tokens/:id': (change: TokenChange) => ActionAnswer
  'DELETE /admin/market-feed-manager/tokens/:id': () => ActionAnswer
  'POST /admin/market-feed-manager/tokens/:id/toggle-active': () => ActionAnswer
  'POST /admin/market-feed-manager/admin-accounts/:id/refresh-token': () => ActionAnswer
}

/** Requests about the feed that brings the prices of the market. */
export interface MarketFeedPaths extends FeedTokenPaths {
  'GET /admin/market-feed-manager/status': () => FeedManagerStatus
  'GET /admin/market-feed-manager/queue-status': () => FeedQueueStatus
  'GET /admin/market-feed-manager/queue-stats-detailed': () => FeedQueueStatistics
  'GET /admin/market-feed-manager/machine-feed-type': () => MachineFeedType
  'POST /admin/market-feed-manager/start': () => ActionAnswer
  'POST /admin/market-feed-manager/stop': () => ActionAnswer
  'POST /admin/market-feed-manager/switch/:type': () => ActionAnswer
  'GET /admin/market-feed-manager/count/:what': () => FeedActionCount
  'POST /admin/market-feed-manager/actions/force-update/:scope': () => ActionAnswer
  'POST /admin/market-feed-manager/actions/clean/:scope': () => ActionAnswer
}
