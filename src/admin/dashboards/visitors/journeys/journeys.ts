import { formatNumber, toNumber } from '@/shared/formats/formatters'
import { formatDay, formatTime, TIME_FORMS } from '@/shared/formats/times'
import type { IpJourney, IpJourneyStats, JourneyEvent } from '@/types/ipJourney'
import type { ChartProps } from '@/ui/chart/chart'
import type { Metric } from '../../widgets/MetricStrip.vue'
import { COUNTS } from '../../widgets/axes'
import { rowsOf } from '@/shared/answers/rows'
import { visitTrend } from '../charts'

const NONE = { own: true, missing: '-' }
export const dateTime = (time?: string | null) => formatTime(time, TIME_FORMS.dateTime, NONE)
const date = (time?: string | null) => formatTime(time, TIME_FORMS.date, NONE)

const count = (value: unknown) => formatNumber(toNumber(value))

export function journeyMetrics(stats: IpJourneyStats): Metric[] {
  const summary = stats.summary ?? {}
  const rate = `${summary.conversion_rate ?? 0}%`
  return [
    {
      label: 'Total IPs',
      value: count(summary.total_ips),
      lines: [[`${count(summary.total_visits_all_time)} visits`]],
    },
    { label: 'Converted', value: count(summary.total_converted), tone: 'profit', lines: [[`${rate} rate`]] },
    {
      label: 'Today Visits',
      value: count(summary.today_visits),
      lines: [[`${count(summary.today_unique_ips)} unique IPs`]],
    },
    { label: 'This Week', value: count(summary.this_week_visits), lines: [['visits this week']] },
    { label: 'This Month', value: count(summary.this_month_visits), lines: [['visits this month']] },
    { label: 'Conversion', value: rate, lines: [['IP → User rate']] },
  ]
}

export function dailyVisits({ charts }: IpJourneyStats): ChartProps {
  const { series, ...chart } = visitTrend(rowsOf(charts?.daily_trend), (day) => formatDay(day, TIME_FORMS.dayAndMonth))
  return { ...chart, kind: 'area', series: series.map((one, place) => ({ ...one, dashed: place === 1 })) }
}

export function hourlyVisits({ charts }: IpJourneyStats): ChartProps {
  const hours = rowsOf(charts?.hourly_trend)
  return {
    kind: 'bar',
    categories: hours.map(({ hour }) => `${hour}:00`),
    series: [{ name: 'Visits', data: hours.map(({ visits }) => toNumber(visits)) }],
    axes: [COUNTS],
  }
}

const MOST_COUNTRIES = 5

export function countriesIn({ charts }: IpJourneyStats): { chart: ChartProps; first: readonly VisitedFrom[] } {
  const countries = rowsOf(charts?.top_countries)
  const visits = countries.map((country) => toNumber(country.visits))
  return {
    chart: {
      kind: 'donut',
      categories: countries.map(({ country }) => country || 'Unknown'),
      series: [{ name: 'Visits', data: visits }],
      middle: { label: 'Visits', value: count(visits.reduce((sum, one) => sum + one, 0)) },
      legend: false,
    },
    first: countries.slice(0, MOST_COUNTRIES).map(({ country_code, country }, place) => ({
      code: country_code,
      country,
      visits: count(visits[place]),
    })),
  }
}

interface VisitedFrom {
  code?: string | null
  country?: string | null
  visits: string
}

export const pathsIn = ({ charts }: IpJourneyStats) =>
  rowsOf(charts?.top_paths).map(({ path = '', visits }, place) => ({
    key: place,
    label: path,
    value: `${count(visits)} visits`,
  }))

/** Writes city and country, or city and country code where there is little room. */
export const placeText = ({ geo_data }: IpJourney, country: 'country' | 'country_code') =>
  `${geo_data?.city || '-'}, ${geo_data?.[country] ?? ''}`

export const visitDates = ({ first_visit_at, last_visit_at }: IpJourney) =>
  `${date(first_visit_at)} → ${date(last_visit_at)}`

/** Writes latitude and longitude. A latitude of 0 means that the place is unknown. */
export function coordinatesOf({ geo_data }: IpJourney): string | null {
  const latitude = toNumber(geo_data?.latitude)
  return latitude ? `${latitude.toFixed(4)}, ${toNumber(geo_data?.longitude).toFixed(4)}` : null
}

export function journeySummary({ events, visit_count, converted }: IpJourney): Metric[] {
  const pages = rowsOf(events)
  return [
    { label: 'Events', value: pages.length },
    { label: 'Visits', value: toNumber(visit_count) },
    { label: 'Converted', value: converted ? 'Yes' : 'No', tone: converted ? 'profit' : undefined },
    { label: 'Unique Paths', value: new Set(pages.map(({ path }) => path)).size },
  ]
}

/** The lines below an event's path. The dialog shows them in full; a list has less room. */
export function eventNotes({ referer, user_agent }: JourneyEvent, isInFull: boolean): string[] {
  const from = referer ? [`Referer: ${referer.slice(0, isInFull ? 200 : 120)}`] : []
  return isInFull && user_agent ? [...from, `UA: ${user_agent.slice(0, 150)}`] : from
}
