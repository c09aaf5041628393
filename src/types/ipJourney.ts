import type { Numeric } from './api'

export interface JourneyEvent {
  visited_at?: string
  /** The method of the HTTP request, such as "GET". */
  method?: string
  path?: string
  referer?: string | null
  user_agent?: string | null
}

export interface JourneyPlace {
  country_code?: string | null
  country?: string | null
  city?: string | null
  continent?: string | null
  timezone?: string | null
  latitude?: Numeric | null
  longitude?: Numeric | null
}

/** The pages that were opened from one IP address, in order. */
export interface IpJourney {
  id: number
  ip?: string
  /** Whether somebody has signed in from this address. */
  converted?: boolean
  user?: { id: number; name?: string } | null
  visit_count?: Numeric
  first_visit_at?: string | null
  last_visit_at?: string | null
  geo_data?: JourneyPlace | null
  events?: JourneyEvent[] | null
}

export interface IpJourneyStats {
  summary?: {
    total_ips?: Numeric
    total_visits_all_time?: Numeric
    total_converted?: Numeric
    today_visits?: Numeric
    today_unique_ips?: Numeric
    this_week_visits?: Numeric
    this_month_visits?: Numeric
    /** In percent. */
    conversion_rate?: Numeric
  }
  charts?: {
    /** Dates are written year-month-day. */
    daily_trend?: { date?: string | null; visits?: Numeric; unique_ips?: Numeric }[]
    hourly_trend?: { hour: Numeric; visits?: Numeric }[]
    top_countries?: { country_code?: string | null; country?: string | null; visits?: Numeric }[]
    top_paths?: { path?: string; visits?: Numeric }[]
  }
  recent_journeys?: IpJourney[]
  journeys?: { data?: IpJourney[]; last_page?: Numeric }
}
