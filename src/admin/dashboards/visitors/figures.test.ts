import { expect, it } from 'vitest'
import { adCountries, adFootnote, adMetrics, isGeoDegraded } from './adRevenue'
import { activityLabel, dailyModifications, fieldLabel, hourlyPages, shortName, typeDonut } from './charts'

it.each([
  [activityLabel, 'page_view', 'Page View'],
  [activityLabel, 'a_b_c', 'A B_c'],
  [fieldLabel, 'a_b_c', 'A B C'],
  [shortName, 'x'.repeat(30), 'x'.repeat(30)],
  [shortName, 'x'.repeat(31), `${'x'.repeat(28)}…`],
])('%o writes "%s" as "%s"', (nameOf, text, name) => {
  expect(nameOf(text)).toBe(name)
})

it('adds up counts that come as texts, and draws charts without the counts that are missing', () => {
  const types = [
    { type: 'page_view', count: '900' },
    { type: 'click', count: 600 },
  ]
  expect(typeDonut({ typeDistribution: types }).middle).toEqual({ label: 'Total', value: '1.5K' })
  expect(typeDonut(undefined).series[0]?.data).toEqual([])
  expect(hourlyPages({ hourlyPageStacks: { categories: [9], series: [{ name: '/' }] } }).series[0]?.data).toEqual([])
  const { series } = dailyModifications({
    dailyTrend: [{ dateLabel: '1 Jan', count: 4 }, { dateLabel: '2 Jan' }],
    dailyUserCounts: [{ uniqueUsers: '3' }],
  })
  expect(series.map(({ data }) => data)).toEqual([
    [4, 0],
    [3, 0],
  ])
})

it('writes the estimate of advertising revenue, and warns when more than a tenth of the places are unknown', () => {
  const estimate = {
    totals: {
      page_views: '1500',
      estimated_earnings_base: '4.5',
      estimated_earnings_low: 2,
      estimated_earnings_high: 9,
    },
    coverage: { unknown_geo_percent: 10 },
    countries: [
      { country_code: 'US', country: 'United States', tier: 'T1', rpm: 12, page_views: 99, estimated_earnings_base: 1 },
    ],
    assumptions: { publisher_share: 0.68, rpm: { tier_1: 12, tier_2: 5, tier_3: 1.5 } },
  }
  expect(adMetrics(estimate).map(({ value }) => value)).toEqual(['1.5K', '$4.50', '$2.00-$9.00', '10%'])
  expect(adCountries(estimate)).toMatchObject([{ label: 'United States · T1 · $12 RPM', value: '99 · $1.00' }])
  expect(adFootnote(estimate)).toContain('68% publisher share and gross RPM T1 $12 / T2 $5 / T3 $1.5.')
  expect([isGeoDegraded(estimate), isGeoDegraded({ coverage: { unknown_geo_percent: '10.5' } })]).toEqual([false, true])
  expect(adMetrics({ totals: {} })[3]?.value).toBe('0%')
})
