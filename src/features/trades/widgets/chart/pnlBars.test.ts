import { expect, it } from 'vitest'
import { chartHeight, wrapLabel } from './pnlBars'

it.each([
  ['BANK NIFTY 54500 CE 30 DEC', 'BANK NIFTY 54500\nCE 30 DEC'],
  ['NIFTY 24800 CE 123 REST', 'NIFTY 24800 CE 123\nREST'],
  ['A TWENTYLETTERWORDHERE B', 'A\nTWENTYLETTERWORDHERE\nB'],
  ['NIFTY', 'NIFTY'],
])('wraps "%s"', (text, lines) => expect(wrapLabel(text)).toBe(lines))

it('gives each bar its room, within bounds', () => {
  expect([0, 2, 5, 12].map(chartHeight)).toEqual([180, 180, 230, 420])
})
