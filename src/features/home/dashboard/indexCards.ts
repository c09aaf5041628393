import { recordsOf } from '@/shared/answers/rows'
import { marketLabelled } from '@/shared/catalogues/markets'
import { formatPercent, toNumber } from '@/shared/formats/formatters'
import { formatTime, parseServerTime, TIME_FORMS } from '@/shared/formats/times'
import { signTone } from '@/shared/formats/tones'
import type { MarketKey, MarketQuote, MarketTimeLogSeries, TimeLogPoint, TimeRange } from '@/types/market'
import type { AccountSnapshot } from '@/types/snapshot'
import { momentOf, pricedPoints } from '../widgets/market/timeLogs'

export const TIME_RANGES: { label: string; value: TimeRange }[] = [
  { label: '15m', value: '15min' },
  { label: '30m', value: '30min' },
  { label: '1h', value: '1hr' },
  { label: '2h', value: '2hr' },
  { label: '3h', value: '3hr' },
]

/** Indices whose prices over the day the service doesn't tell. */
const PLAIN: readonly MarketKey[] = ['nifty_fin_service', 'nifty_mid_select']

/** Finds an index by the label or the symbol that a quote names. An unknown index has no page of its own. */
export function indexLookOf(label: string) {
  const known = marketLabelled(label)
  if (!known) return { label, shortName: label, icon: 'trending_up' }
  const { key, symbol, icon } = known
  return { key, label: known.label, shortName: symbol, icon, isPlain: PLAIN.includes(key) }
}

/** Writes an index's level. Five digits are shortened, so that a row of cards fits on a phone. */
export function formatIndexValue(level: unknown): string {
  const value = toNumber(level, NaN)
  if (Number.isNaN(value)) return '—'
  return value >= 10_000 ? `${(value / 1000).toFixed(2)}K` : value.toFixed(2)
}

/** Finds the quotes in a snapshot. Entries that are no quotes do occur there. */
export const quotesIn = (market: AccountSnapshot['market']) => recordsOf(market)

type Change = Pick<MarketQuote, 'ltp' | 'netChange'>

/** Works out the day's change in percent of the previous close; NaN while the level or the change is unknown. */
export function changePercentOf({ ltp, netChange }: Change): number {
  const level = toNumber(ltp, NaN)
  const points = toNumber(netChange, NaN)
  if (Number.isNaN(level - points)) return NaN
  return level && level !== points ? (points / (level - points)) * 100 : 0
}

export function changeOf(quote: Change) {
  const points = toNumber(quote.netChange, NaN)
  if (Number.isNaN(points)) return { tone: 'neutral' as const, points: '—', percent: '—' }
  return {
    tone: signTone(points),
    points: `${points >= 0 ? '+' : ''}${points.toFixed(2)}`,
    percent: formatPercent(changePercentOf(quote)),
  }
}

const DAY = 86_400_000

export function expiryLabel(
  expiryDate: string | undefined,
  now: Date,
  { today = 'Exp Today', tomorrow = 'Exp Tomorrow' } = {},
): string {
  const expiry = parseServerTime(expiryDate)
  if (!expiry) return ''
  const days = Math.ceil((expiry.getTime() - now.getTime()) / DAY)
  if (days < 0) return 'Expired'
  if (days === 0) return today
  return days === 1 ? tomorrow : `Exp ${formatTime(expiry, { day: '2-digit', month: 'short' })}`
}

const CLOCK_TIME = /(\d{1,2}):(\d{2})(?::\d{2})?\s*([ap]m)?/i

/** Writes a point's time of day. Where the text has no date, it is read as a clock time of 12 or of 24 hours. */
export function pointTime(point: TimeLogPoint): string {
  const moment = momentOf(point)
  if (!Number.isNaN(moment)) return formatTime(moment, TIME_FORMS.time)
  const [, hour, minute, half] = CLOCK_TIME.exec(point.time ?? '') ?? []
  if (hour === undefined) return ''
  if (half) return `${hour}:${minute} ${half.toUpperCase()}`
  return `${Number(hour) % 12 || 12}:${minute} ${Number(hour) < 12 ? 'AM' : 'PM'}`
}

/** Finds the lowest and the highest level of a series. Of equal ones the first counts. */
export function seriesExtremes(series?: MarketTimeLogSeries) {
  const points = pricedPoints(series)
  const [first] = points
  if (!first) return null
  const pick = (isBeyond: (level: number, held: number) => boolean) => {
    const point = points.reduce((held, one) => (isBeyond(toNumber(one.ltp), toNumber(held.ltp)) ? one : held), first)
    return { level: formatIndexValue(point.ltp), time: pointTime(point) }
  }
  return { low: pick((level, held) => level < held), high: pick((level, held) => level > held) }
}

interface LineBox {
  width?: number
  height?: number
  /** The room above and below the line. */
  top?: number
  bottom?: number
}

/** Returns the SVG paths of a line through the levels and of the area below it. One level makes no line. */
export function linePaths(levels: readonly number[], { width = 100, height = 24, top = 1, bottom = 1 }: LineBox = {}) {
  if (levels.length < 2) return null
  const low = Math.min(...levels)
  const range = Math.max(...levels) - low || 1
  const points = levels.map((level, place) => {
    const x = (place / (levels.length - 1)) * width
    return `${x.toFixed(2)},${(top + (1 - (level - low) / range) * (height - top - bottom)).toFixed(2)}`
  })
  const path = points.join(' L')
  return { line: `M${path}`, area: `M0,${height} L${path} L${width},${height} Z` }
}

export const sparklinePaths = (series?: MarketTimeLogSeries) =>
  linePaths(
    pricedPoints(series).map(({ ltp }) => toNumber(ltp)),
    { top: 0, bottom: 4 },
  )
