import { expect, it } from 'vitest'
import { readAnswer } from './readAnswer'

it('makes numbers of ids, totals and counts that came as texts, and of nothing else', () => {
  const answer = {
    data: [
      { id: '12', botId: '7', totalPNL: '-95.50', days_away: '0', planId: '007', name: '12', orderId: '2503100001' },
      { id: '117904682935714286391', totalInvest: '1,200', total: '', user: null },
    ],
    meta: { total: '31', openCount: '4', strategies_id: '1', broker_id: '1' },
  }
  readAnswer(answer)
  expect(answer).toEqual({
    data: [
      { id: 12, botId: 7, totalPNL: -95.5, days_away: 0, planId: '007', name: '12', orderId: '2503100001' },
      { id: '117904682935714286391', totalInvest: '1,200', total: '', user: null },
    ],
    meta: { total: 31, openCount: 4, strategies_id: 1, broker_id: '1' },
  })
})

it('drops entries that are no records from lists of records, and keeps gaps in lists where each place has its meaning', () => {
  const answer = [
    null,
    { legs: [{ id: 1 }, null, 'leg', { id: '2' }, []] },
    '',
    {
      series: [1, null, 3],
      names: ['one', null],
      weeks: [
        [null, { day: 1 }],
        [{ day: 2 }, null],
      ],
      none: [null],
    },
  ]
  readAnswer(answer)
  expect(answer).toEqual([
    { legs: [{ id: 1 }, { id: 2 }] },
    {
      series: [1, null, 3],
      names: ['one', null],
      weeks: [
        [null, { day: 1 }],
        [{ day: 2 }, null],
      ],
      none: [null],
    },
  ])
})
