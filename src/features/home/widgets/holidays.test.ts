import { expect, it, test, vi } from 'vitest'
import { fakeService } from '@/testing/fakeService'
import { getNextMarketHolidays, headerCountdown, tileCountdown, urgencyOf } from './holidays'

test.each([
  [0, 'Today', 'Today', 'loss'],
  [1, 'In 1 day', 'Tomorrow', 'warn'],
  [6, 'In 6 days', 'In 6 days', 'warn'],
  [7, 'In 7 days', 'In 1 week', 'warn'],
  [13, 'In 13 days', 'In 1 week', 'info'],
  [14, 'In 14 days', 'In 2 weeks', 'info'],
  [30, 'In 1 month', 'In 1 month', 'info'],
  [31, 'In 1mo 1d', 'In 1 month', 'neutral'],
  [60, 'In 2 months', 'In 2 months', 'neutral'],
  [65, 'In 2mo 5d', 'In 2 months', 'neutral'],
])(
  'a holiday %d days away reads "%s" in the header and "%s" on its tile, in the tone %s',
  (days, header, tile, urgency) => {
    expect(headerCountdown(days)).toEqual(header)
    expect(tileCountdown(days)).toEqual(tile)
    expect(urgencyOf(days)).toEqual(urgency)
  },
)

it('finds the holidays in either place of the answer, and counts the days where the service has not', async () => {
  const first = { id: 1, days_away: 4 }
  const second = { id: 2, date: '2026-03-17' }
  const answers = [{ data: [first], is_today_holiday: true }, { data: { data: [second] } }, { data: null }]
  fakeService(() => answers.shift())
  vi.setSystemTime('2026-03-14T23:00+05:30')
  expect(await getNextMarketHolidays()).toEqual({ holidays: [first], isToday: true })
  // The service left out `days_away`, so it is counted from the date.
  expect(await getNextMarketHolidays()).toEqual({ holidays: [{ ...second, days_away: 3 }], isToday: false })
  vi.useRealTimers()
  expect(await getNextMarketHolidays()).toEqual({ holidays: [], isToday: false })
})
