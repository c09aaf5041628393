import { afterEach, describe, expect, it, vi } from 'vitest'
import { ageOrDay, formatDay, formatTime, parseServerTime, TIME_FORMS } from './times'

afterEach(() => vi.unstubAllEnvs())

describe.each(['Asia/Kolkata', 'America/New_York'])('a time of the service, read in %s', (zone) => {
  it.each([
    ['9:05:07 pm, 3/1/2025', '2025-01-03T21:05:07', '3/1/2025, 9:05:07 pm'],
    ['12:00:00 am, 3/1/2025', '2025-01-03T00:00:00', '3/1/2025, 12:00:00 am'],
    ['12:30:00PM,03/01/2025', '2025-01-03T12:30:00', '3/1/2025, 12:30:00 pm'],
    ['Closed at 01:02:03 AM, 25/12/2025 by the market', '2025-12-25T01:02:03', '25/12/2025, 1:02:03 am'],
    ['3/1/2025', '2025-01-03T00:00:00', '3/1/2025, 12:00:00 am'],
    ['2025-01-03 21:05:07', '2025-01-03T21:05:07', '3/1/2025, 9:05:07 pm'],
    ['2025-01-03T15:35:07.000000Z', '2025-01-03T21:05:07', '3/1/2025, 9:05:07 pm'],
    ['2025-01-03T21:05:07+05:30', '2025-01-03T21:05:07', '3/1/2025, 9:05:07 pm'],
  ])('%s', (text, inIndia, shown) => {
    vi.stubEnv('TZ', zone)
    const moment = parseServerTime(text)
    expect(moment?.toISOString()).toBe(new Date(`${inIndia}+05:30`).toISOString())
    expect(formatTime(moment, TIME_FORMS.exact)).toBe(shown)
  })
})

it.each([
  '2026-03-05',
  '2026-03-05 00:00:00',
  '5/3/2026',
  '05 Mar 2026 00:00:00 +0530',
  '2026-03-04T18:30:00.000000Z',
  '2026-03-05T00:00:00.000000Z',
])('%s is the same day everywhere', (text) => {
  for (const zone of ['Asia/Kolkata', 'America/New_York']) {
    vi.stubEnv('TZ', zone)
    expect(formatDay(text)).toBe('5 Mar')
  }
})

it.each([null, undefined, '', 'soon', '9:05 pm', '9:05:07 pm, 31/2/2025'])('%s is no time', (text) => {
  expect(parseServerTime(text)).toBeNull()
})

it('tells an age, and the day from a week on', () => {
  const now = Date.parse('2026-03-10T12:00:00+05:30')
  const age = (ago: number) => ageOrDay(new Date(now - ago * 60_000).toISOString(), 'just now', now)
  expect([0, 59, 61, 3 * 24 * 60, 8 * 24 * 60].map(age)).toEqual(['just now', '59m ago', '1h ago', '3d ago', '2 Mar'])
})
