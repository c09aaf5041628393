import { formatPercent, toNumber } from '@/shared/formats/formatters'
import { formatDay, parseServerTime } from '@/shared/formats/times'
import { toneOf } from '@/shared/formats/tones'
import { winRateOf, winRateTone } from '@/shared/formats/winRate'
import type { AccountSnapshot, PnlBucket, PnlBuckets } from '@/types/snapshot'
import { tileMoney } from './amounts'

export type BucketFigures = ReturnType<typeof bucketFigures>

/** Writes the figures of a bucket. A missing one counts as 0. */
export function bucketFigures(told?: Partial<PnlBucket> | null) {
  const bucket = told ?? {}
  const winRate = winRateOf(bucket)
  return {
    amount: tileMoney(bucket.totalPnL),
    percent: formatPercent(toNumber(bucket.totalPnLInPercentage)),
    tone: toneOf(toNumber(bucket.totalPnL)),
    trades: toNumber(bucket.totalTrades),
    wins: toNumber(bucket.positiveTradeCount),
    losses: toNumber(bucket.negativeTradeCount),
    winRate: formatPercent(winRate, { decimals: 1 }),
    winTone: winRateTone(winRate),
  }
}

const DAY = 86_400_000
const dayOf = (time: number) => new Date(time).toISOString().slice(0, 10)

/**
 * Names the card of today's figures. Before the first trade of a day these are still the last trading day's, and the
 * name says so.
 */
export function todayLabel({ isMarketOpen, todayDate, dashboardStrip }: AccountSnapshot, now = Date.now()): string {
  const trades = toNumber(dashboardStrip?.today?.net?.totalTrades)
  return isMarketOpen || trades > 0 ? 'Today' : tradingDayLabel(todayDate, now)
}

/** Names the trading day that today's figures belong to. */
export function tradingDayLabel(todayDate?: string, now = Date.now()): string {
  if (!todayDate || todayDate === dayOf(now)) return 'Today'
  if (todayDate === dayOf(now - DAY)) return 'Yesterday'
  return parseServerTime(todayDate) ? `Last: ${formatDay(todayDate)}` : 'Today'
}

export type StripScope = 'today' | 'overall'

/** Finds the buckets of a period. A service without a strip tells one period at a time, in the snapshot itself. */
export const bucketsIn = (snapshot: AccountSnapshot, scope: StripScope): PnlBuckets =>
  snapshot.dashboardStrip?.[scope] ?? snapshot

export function stripOf(snapshot: AccountSnapshot = {}) {
  const today = snapshot.dashboardStrip?.today
  const overall = bucketsIn(snapshot, 'overall')
  const openCount = toNumber(snapshot.totalOpenTrades, toNumber(overall.unbooked?.totalTrades))
  return {
    today: {
      net: bucketFigures(today?.net),
      booked: bucketFigures(today?.booked),
      unbooked: bucketFigures(today?.unbooked),
    },
    overall: { net: bucketFigures(overall.net), unbooked: bucketFigures(overall.unbooked) },
    openCount,
    isOpenShown: Boolean(snapshot.isMarketOpen) || openCount > 0,
  }
}
