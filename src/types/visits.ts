import type { Numeric } from './api'

/** The visitors from one region of a map. */
interface RegionVisits {
  unique_ips?: Numeric
  total_visits?: Numeric
}

export interface StateVisitStat extends RegionVisits {
  /** The state's name as the service writes it, which may be a former one. */
  state?: string
}

export interface CountryVisitStat extends RegionVisits {
  /** The two-letter code of ISO 3166. */
  country_code?: string
}

export interface IndiaVisits {
  states?: StateVisitStat[]
  total_unique_ips?: Numeric
  total_states?: Numeric
}

export interface WorldVisits {
  countries?: CountryVisitStat[]
  total_unique_ips?: Numeric
  total_countries?: Numeric
}

export interface PathCount {
  path?: string
  count?: Numeric
}

export interface PageVisitStats {
  summary?: {
    total_visits?: Numeric
    unique_ips?: Numeric
    visits_today?: Numeric
    unique_ips_today?: Numeric
    visits_last_24h?: Numeric
    unique_ips_last_24h?: Numeric
    /** The number of visits that the service has yet to store. */
    buffer_size?: Numeric
  }
  top_pages?: PathCount[]
  top_countries?: { country_code?: string; country?: string; count?: Numeric }[]
  /** Dates are written year-month-day. */
  daily_trend?: { date: string; count?: Numeric; unique_ips?: Numeric }[]
}

export interface RecentVisit {
  id: number
  ip?: string
  path?: string
  city?: string | null
  subdivisions?: { name?: string }[] | null
  country_code?: string | null
  country?: string | null
  visited_at_relative?: string
}

export interface AdRevenueCountry {
  country_code?: string
  country?: string
  tier?: string
  /** The earnings for a thousand page views in US dollars, before the publisher's share is taken. */
  rpm?: Numeric
  page_views?: Numeric
  estimated_earnings_base?: Numeric
}

/** An estimate of what advertising would earn from visitors outside India. */
export interface AdRevenueEstimate {
  days?: Numeric
  currency?: string
  totals?: {
    page_views?: Numeric
    estimated_earnings_base?: Numeric
    estimated_earnings_low?: Numeric
    estimated_earnings_high?: Numeric
  }
  coverage?: { unknown_geo_percent?: Numeric }
  countries?: AdRevenueCountry[]
  assumptions?: { publisher_share?: Numeric; rpm?: { tier_1?: Numeric; tier_2?: Numeric; tier_3?: Numeric } }
}
