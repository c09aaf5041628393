import { remoteCall } from '@/app/remoteCall'
import { recordsOf } from '@/shared/answers/rows'
import { toNumber } from '@/shared/formats/formatters'
import { startOfDay, toDate } from '@/shared/formats/times'
import { gradeOf, type Tone } from '@/shared/formats/tones'
import type { MarketHoliday } from '@/types/market'

/** Loads the coming days without trading, the next one first. */
export async function getNextMarketHolidays(): Promise<{ holidays: MarketHoliday[]; isToday: boolean }> {
  const answer = await remoteCall('users', 'getNextMarketHolidays', { data: {} })
  const list = Array.isArray(answer.data) ? answer.data : answer.data?.data
  const holidays = recordsOf(list)
    .map((day) => ({ ...day, days_away: daysAway(day) }))
    .filter(({ days_away }) => !Number.isNaN(days_away))
  return { holidays, isToday: answer.is_today_holiday === true }
}

const DAY = 24 * 3_600_000

/** Returns the service's count of days until a holiday, or else counts them from its date. */
function daysAway({ date, days_away }: MarketHoliday): number {
  const day = toDate(date)
  return toNumber(days_away, day ? Math.round((startOfDay(day) - startOfDay(new Date())) / DAY) : NaN)
}

const count = (number: number, unit: string) => `In ${number} ${unit}${number === 1 ? '' : 's'}`

/** Writes the days until a holiday, from 30 on in months and days. */
export function headerCountdown(days: number): string {
  if (days === 0) return 'Today'
  if (days < 30) return count(days, 'day')
  const months = Math.floor(days / 30)
  const rest = days % 30
  return rest ? `In ${months}mo ${rest}d` : count(months, 'month')
}

/** Writes the days until a holiday in the largest whole unit. */
export function tileCountdown(days: number): string {
  if (days === 0) return 'Today'
  if (days === 1) return 'Tomorrow'
  if (days < 7) return count(days, 'day')
  return days < 30 ? count(Math.floor(days / 7), 'week') : count(Math.floor(days / 30), 'month')
}

export const urgencyOf = (days: number): Tone =>
  gradeOf<Tone>(days, [
    [31, 'neutral'],
    [8, 'info'],
    [1, 'warn'],
  ]) ?? 'loss'
