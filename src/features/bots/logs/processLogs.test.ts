import { expect, it } from 'vitest'
import { filterFields, linkedDates, markOf, shortVersion, speedOf } from './processLogs'

it('marks a run by whether it has ended and how long it took', () => {
  const run = { id: 1, started_at: '', trade_events_count: 0 }
  const ended = (duration_seconds: number | string | null) => markOf({ ...run, ended_at: 'x', duration_seconds })
  expect(markOf(run)).toBe('warn')
  expect(ended(30)).toBe('profit')
  expect(ended('30.01')).toBe('info')
  expect(ended(null)).toBe('info')
  expect([59.99, 60, 299.99, 300, 'none'].map(speedOf)).toEqual(['Fast', 'Normal', 'Normal', 'Slow', 'Slow'])
})

it('shortens only long versions', () => {
  expect(shortVersion(' 123456789012345678 ')).toBe('123456789012345678')
  expect(shortVersion('1234567890123456789')).toBe('12345678…456789')
})

it('says that no day has logs only once the service has told the days', () => {
  const hintFor = (dates?: string[]) => filterFields(dates, []).find(({ name }) => name === 'date')?.hint
  expect(hintFor(undefined)).toBeUndefined()
  expect(hintFor([])).toBe('No dates available')
  expect(hintFor(['2026-03-10'])).toBeUndefined()
})

it('keeps the chosen day and the two dates in step', () => {
  const both = { date: '2026-03-10', date_from: '2026-03-10', date_to: '2026-03-10' }
  expect(linkedDates({}, { date: '2026-03-10' })).toEqual(both)
  expect(linkedDates(both, { ...both, date_from: '2026-03-09' })).toEqual({
    ...both,
    date_from: '2026-03-09',
    date: undefined,
  })
  expect(linkedDates(both, { ...both, event_type: 'OPEN' })).toEqual({ ...both, event_type: 'OPEN' })
})
