import { expect, it } from 'vitest'
import { bestAndWorst } from './bestAndWorst'

it('ranks up to five profits and losses, leaves out what is even, and keeps equal ones in order', () => {
  const rows = [5, 0, -1, 9, 5, -8, 1, 2, 3].map((pnl, id) => ({ id, pnl }))
  const { best, worst } = bestAndWorst(rows, ({ pnl }) => pnl)
  expect(best.map(({ id }) => id)).toEqual([3, 0, 4, 8, 7])
  expect(worst.map(({ id }) => id)).toEqual([5, 2])
})
