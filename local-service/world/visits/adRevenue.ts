import type { AdRevenueEstimate } from '@/types/visits'
import { percentOf, sumOf } from '../figures'
import { money } from '../random'
import { placesIn } from './counts'
import type { Activity } from './visits'

/** The share of the advertising income that is paid to the owner of the pages. */
const SHARE = 0.68
/** Dollars for a thousand page views, by how much advertisers pay in a country. */
const RPM = { tier_1: 12, tier_2: 5, tier_3: 1.5 }
const TIERS: Record<string, keyof typeof RPM> = { NP: 'tier_3', BD: 'tier_3', KE: 'tier_3', BR: 'tier_2', AE: 'tier_2' }

/** Only public pages carry advertising. */
const carriesAds = ({ path }: Activity) => path === '/' || /^\/(blog|faq|pricing)/.test(path)

export function adRevenue(visits: readonly Activity[], days: number): AdRevenueEstimate {
  const countries = placesIn(visits.filter(carriesAds))
    .filter(({ country_code }) => country_code !== 'IN')
    .map(({ country_code, country, visits: { length } }) => {
      const tier = TIERS[country_code] ?? 'tier_1'
      const estimated_earnings_base = money((length / 1000) * RPM[tier] * SHARE)
      return {
        country_code,
        country,
        estimated_earnings_base,
        tier: tier.replace('tier_', 'T'),
        rpm: RPM[tier],
        page_views: length,
      }
    })
    .sort((one, other) => other.estimated_earnings_base - one.estimated_earnings_base)
  const earned = sumOf(countries.map(({ estimated_earnings_base }) => estimated_earnings_base))
  return {
    days,
    currency: 'USD',
    totals: {
      page_views: sumOf(countries.map(({ page_views }) => page_views)),
      estimated_earnings_base: earned,
      estimated_earnings_low: money(earned * 0.6),
      estimated_earnings_high: money(earned * 1.5),
    },
    coverage: { unknown_geo_percent: percentOf(visits.filter(({ visitor }) => !visitor.place).length, visits.length) },
    countries,
    assumptions: { publisher_share: SHARE, rpm: RPM },
  }
}
