import { expect, it } from 'vitest'
import { instrumentOf, runTime } from './apiLogs'

it.each([
  [undefined, 'N/A'],
  [0, '0.00s'],
  [59.999, '60.00s'],
  [61, '1m 1s'],
  [119.7, '2m 0s'],
])('writes a run of %s seconds as %s', (seconds, text) => {
  expect(runTime(seconds)).toBe(text)
})

it.each([
  [{ derivative_name: ' ', derivative_name_short: 'NIFTY CE', script: 'A|B' }, 'NIFTY CE'],
  [{ script: 'NIFTY 24800 CE | 42' }, 'NIFTY 24800 CE'],
  [{ script: '|42' }, '|42'],
  [null, undefined],
])('names the instrument of %j', (data, name) => {
  expect(instrumentOf({ type: 'OPEN', data })).toBe(name)
})
