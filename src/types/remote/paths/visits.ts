/*
 * Types the staff requests for visit figures, maps, journeys and recorded activity. The query
 * types build on `PageQuery` and the shared `Period`.
 */
import type { IpJourney, IpJourneyStats } from '../../ipJourney'
import type { UserActivityPage } from '../../usage'
import type { AdRevenueEstimate, IndiaVisits, PageVisitStats, RecentVisit, WorldVisits } from '../../visits'
import type { Data, PageQuery } from '../answers'

interface Period {
  days: number
}

interface JourneyQuery extends PageQuery, Period {
  /**
   * A literal type, like `dir` below: the journeys can only be requested with the latest visit
   * first.
   */
  sort: 'last_visit_at'
  dir: 'desc'
  search?: string
  /**
   * Text, not a boolean: a caller must convert `false` to 'false', and leaves the field out to
   * send no such filter.
   */
  converted?: 'true' | 'false'
}

interface ActivityQuery extends PageQuery {
  search?: string
  user_id?: string
  type?: string
  path?: string
}

/** Requests about visitors of the website: their number, their origin and the pages that they opened. */
export interface VisitPaths {
  'GET /admin/page-visit-stats': (query: Period) => Data<PageVisitStats>
  'GET /admin/page-visit-india-map': (query: Period) => Data<IndiaVisits>
  'GET /admin/page-visit-country-map': (query: Period) => Data<WorldVisits>
  'GET /admin/page-visit-recent': (query: { limit: number }) => Data<{ visits: RecentVisit[] }>
  'GET /admin/adsense-revenue-estimate': (query: Period) => Data<AdRevenueEstimate>
  'GET /admin/ip-journeys': (query: JourneyQuery) => Data<IpJourneyStats>
  'GET /admin/ip-journeys/:id': () => Data<IpJourney>
  'GET /admin/user-activities': (query: ActivityQuery) => UserActivityPage
}
