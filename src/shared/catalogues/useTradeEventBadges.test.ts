import { expect, test } from 'vitest'
import type { TradeLog } from '@/types/tradeLog'
import { TRADE_EVENT_TYPES, tradeEventColor, tradeEventIcon, tradeEventLabel, tradeEventTone } from './tradeEvents'
import { eventBadges, eventTooltip } from './useTradeEventBadges'

const history: TradeLog[] = [
  { id: 3, type: 'IN_PROFIT', createdAtTime: '10:03' },
  { id: 1, type: 'OPEN' },
  { id: 4, type: 'HIGHEST_HIT' },
  { id: 2, type: 'IN_PROFIT' },
]
const labels = (logs: TradeLog[] | null, max?: number) => eventBadges(logs, { max }).map((badge) => badge.label)

test('badges stand for the newest types first, however the log is ordered', () => {
  expect(labels(history)).toEqual(['HH', 'IP×2', 'OPEN'])
  expect(labels(history, 2)).toEqual(['HH', 'IP×2'])
  expect(labels([{ type: 'in_loss' }, { type: 'SOMETHING_NEW' }, { id: 5 }, { id: 6, type: 'toString' }])).toEqual([
    'IL',
  ])
  expect(labels(null)).toEqual([])
  expect(eventBadges(history)[1]).toEqual({
    key: '3-IN_PROFIT-10:03',
    label: 'IP×2',
    title: 'In Profit\nCode: IN_PROFIT\nCount: 2\nLog ID: 3\nTime: 10:03',
    tone: 'positive',
  })
})

test('each type has its abbreviation', () => {
  const abbreviations = TRADE_EVENT_TYPES.map((type) => labels([{ type }])[0]).join(' ')
  expect(abbreviations).toBe('OPEN CLOS HH LH FPR FLR DWFM IP IL LP CL HPC TPC OT BMPC BMLC CWBS')
})

test.each<[string, TradeLog, string]>([
  ['nothing known', {}, 'No signal type recorded'],
  ['one occurrence', { type: 'OPEN', count: 1 }, 'Open\nCode: OPEN'],
  ['several, counted in text', { type: 'OPEN', count: '3' }, 'Open\nCode: OPEN\nCount: 3'],
  [
    'a date without a time',
    { type: 'NEW_KIND', createdAt: '2026-01-05 10:00', createdAtDate: '5 Jan' },
    'NEW KIND\nCode: NEW_KIND\nDate: 5 Jan',
  ],
  [
    'everything else',
    { id: 9, createdAt: 'then', time: '10:00', message: ' low ', marketVersion: 'v1' },
    'No signal type recorded\nLog ID: 9\nRecorded: then\nClock: 10:00\nMessage: low\nMarket version: v1',
  ],
  ['a blank message', { message: '  ' }, 'No signal type recorded'],
])('the tooltip tells what is recorded: %s', (_, log, text) => {
  expect(eventTooltip(log)).toBe(text)
})

test('an unknown type, also one in lower case, gets the neutral look', () => {
  const looks = [tradeEventLabel, tradeEventColor, tradeEventTone, tradeEventIcon]
  expect(looks.map((look) => look('in_loss'))).toEqual(['in loss', '#6b7280', 'grey', 'circle'])
  expect(looks.map((look) => look('IN_LOSS'))).toEqual(['In Loss', '#f87171', 'negative', 'trending_down'])
})
