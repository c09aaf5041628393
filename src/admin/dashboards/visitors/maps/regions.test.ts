import { expect, it } from 'vitest'
import { byRegion, colourOf, INDIA, legendOf, mostVisitors, tooltipOf, WORLD } from './regions'

it.each([
  ['India', INDIA, 250, '0–13 13–25 25–50 50–88 88–125 125–175 175–250'],
  ['India', INDIA, 1, '0–0 0–0 0–0 0–0 0–1 1–1 1–1'],
  ['the world', WORLD, 250, '0–5 5–13 13–25 25–50 50–88 88–125 125–175 175–250'],
])('has a legend for %s', (_, { colours }, most, labels) => {
  expect(legendOf(most, colours).map(({ label }) => label)).toEqual(labels.split(' '))
})

it.each([
  [0, '#151a20', '#151a20'],
  [0.01, '#1a2a1a', '#1a2518'],
  [0.05, '#1a2a1a', '#1e3018'],
  [0.0501, '#1e3a1e', '#224020'],
  [0.7, '#44dd55', '#44dd55'],
  [1, '#66ee77', '#66ee77'],
])('colours a share of %s: %s in India, %s elsewhere', (share, inIndia, elsewhere) => {
  expect([colourOf(share, INDIA.colours), colourOf(share, WORLD.colours)]).toEqual([inIndia, elsewhere])
})

it('finds a state by its former names, takes its last record, and compares with the busiest one even if it is unknown', () => {
  const regions = byRegion(
    [
      { state: 'Delhi', unique_ips: 4 },
      { state: 'NCT of Delhi', unique_ips: '7' },
      { state: 'Orissa', unique_ips: 2 },
      { state: 'Atlantis', unique_ips: '90' },
    ],
    INDIA.keyOf,
  )
  expect(regions.get('Delhi')?.unique_ips).toBe('7')
  expect(regions.get('Odisha')?.unique_ips).toBe(2)
  expect(mostVisitors(regions)).toBe(90)
  expect(mostVisitors(byRegion([{ unique_ips: 12 }], WORLD.keyOf))).toBe(1)
})

it('says of a region without a record that nobody visited from there', () => {
  expect(tooltipOf('Goa')).toEqual(['Goa', '0 unique IPs · 0 visits'])
  expect(tooltipOf('Goa', { unique_ips: '1200', total_visits: 3000 })[1]).toBe('1200 unique IPs · 3000 visits')
})
