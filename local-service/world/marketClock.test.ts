import { expect, it } from 'vitest'
import { isoText } from './calendar'
import { createMarketClock } from './marketClock'

it.each([
  ['trading hours', '2026-03-10T11:30:00', '2026-03-10T11:30:00', false],
  ['the evening', '2026-03-10T20:00:00', '2026-03-10T11:00:00', true],
  ['a Sunday', '2026-03-15T12:00:00', '2026-03-13T11:00:00', true],
  ['a holiday', '2026-01-26T12:00:00', '2026-01-23T11:00:00', true],
])('shows an open market during %s', (_, now, market, isSimulated) => {
  const clock = createMarketClock(() => Date.parse(`${now}+05:30`))
  expect(isoText(clock.now())).toBe(`${market}.000+05:30`)
  expect(clock.isSimulated()).toBe(isSimulated)
})

it('opens the next session as soon as one is over', () => {
  let now = Date.parse('2026-03-13T15:29:59+05:30')
  const clock = createMarketClock(() => now)
  expect(clock.isSimulated()).toBe(false)
  now += 1000
  expect(isoText(clock.now())).toBe('2026-03-16T09:15:00.000+05:30')
  expect(clock.isSimulated()).toBe(true)
  now += 5000
  expect(isoText(clock.now())).toBe('2026-03-16T09:15:05.000+05:30')
})
