import { expect, it } from 'vitest'
import { coordinatesOf, countriesIn, dailyVisits, eventNotes, journeySummary } from './journeys'

it('shortens where a visitor came from, most in a list, and names the browser only in the dialog', () => {
  const event = { referer: 'r'.repeat(300), user_agent: 'u'.repeat(300) }
  expect(eventNotes(event, false)).toEqual([`Referer: ${'r'.repeat(120)}`])
  expect(eventNotes(event, true)).toEqual([`Referer: ${'r'.repeat(200)}`, `UA: ${'u'.repeat(150)}`])
  expect(eventNotes({ referer: '' }, true)).toEqual([])
})

it.each([
  [{ latitude: 0, longitude: 12 }, null],
  [{ latitude: '19.0761', longitude: 72.8 }, '19.0761, 72.8000'],
  [null, null],
])('writes the coordinates in %j as %s', (geo_data, text) => {
  expect(coordinatesOf({ id: 1, geo_data })).toBe(text)
})

it('sums up a journey without events', () => {
  expect(journeySummary({ id: 1, visit_count: '3', events: null }).map(({ value }) => value)).toEqual([0, 3, 'No', 0])
})

it('adds up visits that come as texts, and writes "Unknown" for a missing country only in the chart', () => {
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

it('writes the days of the trend as day and month', () => {
  expect(dailyVisits({ charts: { daily_trend: [{ date: '2026-01-05' }] } }).categories).toEqual(['05/01'])
})
