import { describe, expect, it } from 'vitest'
import { mergeTradeEvents, type TradeEvent } from './liveMerge'

const held = [
  { id: 1, currentLtp: 10 },
  { id: 2, currentLtp: 20 },
  { id: 3, isOrderClosed: true },
]
const open = (trades: ReturnType<typeof mergeTradeEvents>) =>
  trades.filter(({ isOrderClosed }) => !isOrderClosed).map(({ id, currentLtp }) => [id, currentLtp])

describe('events of the trades channel', () => {
  it.each<[what: string, TradeEvent[], [number, unknown][]]>([
    [
      'a new trade stands at the end',
      [{ kind: 'opened', trade: { id: 9, currentLtp: 1 } }],
      [
        [1, 10],
        [2, 20],
        [9, 1],
      ],
    ],
    [
      'a trade that is reported twice is held once',
      [{ kind: 'opened', trade: { id: 1, currentLtp: 11 } }],
      [
        [1, 11],
        [2, 20],
      ],
    ],
    [
      'the newest update counts',
      [11, 12].map((currentLtp) => ({ kind: 'updated', trade: { id: 1, currentLtp } })),
      [
        [1, 12],
        [2, 20],
      ],
    ],
    [
      'an update adds a trade whose opening was missed',
      [{ kind: 'updated', trade: { id: 9, currentLtp: 1 } }],
      [
        [1, 10],
        [2, 20],
        [9, 1],
      ],
    ],
    [
      'an update of an unknown closed trade changes nothing',
      [{ kind: 'updated', trade: { id: 9, isOrderClosed: true } }],
      [
        [1, 10],
        [2, 20],
      ],
    ],
    ['a closed trade goes, even when its record does not say so', [{ kind: 'closed', trade: { id: 1 } }], [[2, 20]]],
    [
      'an unknown closed trade changes nothing',
      [{ kind: 'closed', trade: { id: 9 } }],
      [
        [1, 10],
        [2, 20],
      ],
    ],
    [
      'an update that was overtaken does not open a closed trade again',
      [{ kind: 'updated', trade: { id: 3, currentLtp: 5 } }],
      [
        [1, 10],
        [2, 20],
      ],
    ],
    [
      'a trade opened and closed between two drawings never shows',
      [
        { kind: 'opened', trade: { id: 9 } },
        { kind: 'closed', trade: { id: 9 } },
      ],
      [
        [1, 10],
        [2, 20],
      ],
    ],
  ])('%s', (_, events, expected) => {
    expect(open(mergeTradeEvents(held, events))).toEqual(expected)
  })
})
