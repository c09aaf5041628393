import { shortCount, toNumber } from '@/shared/formats/formatters'
import type { AdRevenueEstimate } from '@/types/visits'
import type { Metric } from '../widgets/MetricStrip.vue'
import type { Ranked } from '../widgets/RankList.vue'
import { rowsOf } from '@/shared/answers/rows'

const dollars = (amount: unknown) => `$${toNumber(amount).toFixed(2)}`

/** In percent. If more visits have no known place, advertisements are hidden for too many visitors. */
const MOST_UNKNOWN_PERCENT = 10
export const isGeoDegraded = ({ coverage }: AdRevenueEstimate) =>
  toNumber(coverage?.unknown_geo_percent) > MOST_UNKNOWN_PERCENT

export function adMetrics(estimate: AdRevenueEstimate): Metric[] {
  const { totals, coverage } = estimate
  const range = [totals?.estimated_earnings_low, totals?.estimated_earnings_high].map(dollars)
  return [
    { label: 'Non-India Page Views', value: shortCount(totals?.page_views) },
    { label: 'Est. Earnings', value: dollars(totals?.estimated_earnings_base) },
    { label: 'Range (low-high)', value: range.join('-') },
    {
      label: 'Unknown Geo',
      value: `${coverage?.unknown_geo_percent ?? 0}%`,
      tone: isGeoDegraded(estimate) ? 'warn' : undefined,
    },
  ]
}

const MOST = 10

export const adCountries = ({ countries }: AdRevenueEstimate): Ranked[] =>
  rowsOf(countries)
    .slice(0, MOST)
    .map(({ country_code, country, tier, rpm, page_views, estimated_earnings_base }, place) => ({
      key: place,
      mark: country_code,
      label: `${country || 'Unknown'} · ${tier || '—'} · $${rpm ?? 0} RPM`,
      value: `${shortCount(page_views)} · ${dollars(estimated_earnings_base)}`,
    }))

export function adFootnote({ assumptions }: AdRevenueEstimate): string {
  if (!assumptions) return ''
  const { publisher_share, rpm } = assumptions
  const share = (toNumber(publisher_share) * 100).toFixed(0)
  const prices = [rpm?.tier_1, rpm?.tier_2, rpm?.tier_3].map((price, place) => `T${place + 1} $${price ?? 0}`)
  return `Assumes ${share}% publisher share and gross RPM ${prices.join(' / ')}. Tune in config/services.`
}
