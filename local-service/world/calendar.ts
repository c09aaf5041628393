/**
 * India's time is this far ahead of UTC. The service counts days and trading hours in it, wherever it runs. Points in
 * time are epoch milliseconds.
 */
const ZONE = 330 * 60_000
const DAY = 86_400_000
const OPENS = (9 * 60 + 15) * 60_000
const CLOSES = (15 * 60 + 30) * 60_000

const HOLIDAYS: Record<string, string> = {
  '01-26': 'Republic Day',
  '04-14': 'Ambedkar Jayanti',
  '05-01': 'Maharashtra Day',
  '08-15': 'Independence Day',
  '10-02': 'Gandhi Jayanti',
  '12-25': 'Christmas',
}

/** The number of the Indian day, counted from the epoch. */
export const dayNumber = (time: number) => Math.floor((time + ZONE) / DAY)
export const startOfDay = (day: number) => day * DAY - ZONE
export const sessionStart = (day: number) => startOfDay(day) + OPENS
export const sessionEnd = (day: number) => startOfDay(day) + CLOSES

/** Year-month-day. */
export const dayText = (day: number) => new Date(day * DAY).toISOString().slice(0, 10)
export const weekday = (day: number) => new Date(day * DAY).getUTCDay()

/** The number of the day written year-month-day; NaN for anything else. */
export const parseDay = (text: string) => Date.parse(`${text}T00:00:00Z`) / DAY

export const holidayOn = (day: number) => HOLIDAYS[dayText(day).slice(5)]
export const isTradingDay = (day: number) => weekday(day) % 6 !== 0 && !holidayOn(day)

export function nextTradingDay(day: number): number {
  return isTradingDay(day + 1) ? day + 1 : nextTradingDay(day + 1)
}

export function previousTradingDay(day: number): number {
  return isTradingDay(day - 1) ? day - 1 : previousTradingDay(day - 1)
}

/** The end of the last session before today. */
export const previousClose = (time: number) => sessionEnd(previousTradingDay(dayNumber(time)))

/** The last `count` days up to `day`, oldest first. */
export const daysUpTo = (day: number, count: number) =>
  Array.from({ length: count }, (_, place) => day - count + 1 + place)

/** The last `count` trading days up to `day`, oldest first. */
export function tradingDaysUpTo(day: number, count: number): number[] {
  const days = [isTradingDay(day) ? day : previousTradingDay(day)]
  while (days.length < count) days.unshift(previousTradingDay(days[0] ?? day))
  return days
}

export function isInSession(time: number): boolean {
  const day = dayNumber(time)
  return isTradingDay(day) && time >= sessionStart(day) && time < sessionEnd(day)
}

export const isoText = (time: number) => new Date(time + ZONE).toISOString().replace('Z', '+05:30')

/** Day/month/year. */
export const dateText = (time: number) => dayText(dayNumber(time)).split('-').reverse().join('/')

/** 12-hour clock with seconds. */
export function timeText(time: number): string {
  const [hours = '0', minutes, seconds] = new Date(time + ZONE).toISOString().slice(11, 19).split(':')
  const hour = Number(hours)
  return `${hour % 12 || 12}:${minutes}:${seconds} ${hour < 12 ? 'am' : 'pm'}`
}

/** The service's own way of writing a point in time. */
export const serverTimeText = (time: number) => `${timeText(time)}, ${dateText(time)}`

export const longDate = (day: number) =>
  new Date(day * DAY).toLocaleDateString('en-IN', { dateStyle: 'full', timeZone: 'UTC' })

const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** Day, short month and year. */
export function shortDate(day: number): string {
  const [year, month, date] = dayText(day).split('-')
  return `${date} ${MONTHS[Number(month) - 1]} ${year}`
}
