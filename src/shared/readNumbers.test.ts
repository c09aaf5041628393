import { expect, it } from 'vitest'
import { readNumbers } from './readNumbers'

it('makes numbers of ids, totals and counts that came as texts, and of nothing else', () => {
  const answer = {
    data: [
      { id: '12', botId: '7', totalPNL: '-95.50', days_away: '0', planId: '007', name: '12', orderId: '2503100001' },
      { id: '117904682935714286391', totalInvest: '1,200', total: '', user: null },
    ],
    meta: { total: '31', openCount: '4' },
  }
  readNumbers(answer)
  expect(answer).toEqual({
    data: [
      { id: 12, botId: 7, totalPNL: -95.5, days_away: 0, planId: '007', name: '12', orderId: '2503100001' },
      { id: '117904682935714286391', totalInvest: '1,200', total: '', user: null },
    ],
    meta: { total: 31, openCount: 4 },
  })
})
