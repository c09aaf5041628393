import { expect, it } from 'vitest'
import { coordinatesOf, countriesIn, dailyVisits, eventNotes, journeySummary } from './journeys'

it('tells of a visited page where it was found, in a list shorter than by itself', () => {
  const event = { referer: 'r'.repeat(300), user_agent: 'u'.repeat(300) }
  expect(eventNotes(event, false)).toEqual([`Referer: ${'r'.repeat(120)}`])
  expect(eventNotes(event, true)).toEqual([`Referer: ${'r'.repeat(200)}`, `UA: ${'u'.repeat(150)}`])
  expect(eventNotes({ referer: '' }, true)).toEqual([])
})

it.each([
  [{ latitude: 0, longitude: 12 }, null],
  [{ latitude: '19.0761', longitude: 72.8 }, '19.0761, 72.8000'],
  [null, null],
])('knows the coordinates of %j: %s', (geo_data, text) => {
  expect(coordinatesOf({ id: 1, geo_data })).toBe(text)
})

it('sums up a journey without events', () => {
  expect(journeySummary({ id: 1, visit_count: '3', events: null }).map(({ value }) => value)).toEqual([0, 3, 'No', 0])
})

it('adds up visits that come as texts, and names a country that nobody knows in the chart alone', () => {
  const { chart, first } = countriesIn({
    charts: {
      top_countries: [
        { country_code: 'IN', country: 'India', visits: '1200' },
        { country: '', visits: 34 },
      ],
    },
  })
  expect(chart).toMatchObject({ categories: ['India', 'Unknown'], middle: { value: '1,234' } })
  expect(first[1]).toEqual({ code: undefined, country: '', visits: '34' })
})

it('writes days by day and month', () => {
  expect(dailyVisits({ charts: { daily_trend: [{ date: '2026-01-05' }] } }).categories).toEqual(['05/01'])
})
