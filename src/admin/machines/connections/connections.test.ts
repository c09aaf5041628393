import { expect, it } from 'vitest'
import type { PeerConnection } from '@/types/machineConnection'
import { activityOf, agoText, durationText, healthOf, inactiveText, shortAgoText } from './connections'
import { mapNodes } from './map'

const NOW = Date.parse('2026-03-10T12:00:00+05:30')
const before = (seconds: number) => new Date(NOW - seconds * 1000).toISOString()
const HOUR = 3600
const DAY = 24 * HOUR

it.each([
  [4, 'just now', 'now', '4s', 'Active'],
  [5, '5s ago', '5s', '5s', 'Active'],
  [59, '59s ago', '59s', '59s', '59s'],
  [125, '2m ago', '2m', '2m 5s', '2m'],
  [3 * HOUR + 300, '3h ago', '3h', '3h 5m', '185m'],
  [DAY + 1200, '1d ago', '09/03, 11:40:00 am', '1d 0h', '1460m'],
])('tells a time %i seconds ago', (seconds, ago, short, duration, inactive) => {
  const time = before(seconds)
  const silent = { status: 'connected', last_activity_at: time }
  const texts = [agoText(time, NOW), shortAgoText(time, NOW), durationText(time, NOW), inactiveText(silent, NOW)]
  expect(texts).toEqual([ago, short, duration, inactive])
})

it('writes a dash for a missing time, a time to come and the silence of a lost connection', () => {
  expect(agoText(null, NOW)).toBe('—')
  expect(shortAgoText(undefined, NOW)).toBe('—')
  expect(durationText(before(-60), NOW)).toBe('—')
  expect(inactiveText({ status: 'disconnected', last_activity_at: before(90) }, NOW)).toBe('—')
})

it.each([
  [4, 5, 80, 'profit'],
  [2, 4, 50, 'warn'],
  [1, 3, 33, 'loss'],
  [0, 0, 0, 'loss'],
])('calls %i of %i connected machines %i %% healthy', (connected, total, percent, tone) => {
  const stats = { by_type: { market: total }, connected_by_type: { market: connected } }
  expect(healthOf('market', stats)).toMatchObject({ percent, tone })
})

it('adds up messages by type, whether the counts are numbers, texts or missing', () => {
  const connections: PeerConnection[] = [
    { type: 'trader', status: 'connected', messages_sent: '10', messages_received: 5 },
    { messages_sent: 1 },
    { type: 'trader', status: 'reconnecting', messages_received: null },
  ]
  expect(activityOf(connections)).toEqual({
    sent: 11,
    received: 5,
    active: 1,
    byType: [
      ['trader', { sent: 10, received: 5 }],
      ['unknown', { sent: 1, received: 0 }],
    ],
  })
})

it('places markets at the left and traders at the right, and draws no other machines', () => {
  const markets = Array.from({ length: 4 }, () => ({ type: 'market', machine_key: 'twelve-chars' }))
  const nodes = mapNodes([{ type: 'hub_market' }, ...markets, { type: 'trader', machine_key: 'thirteen-char' }])
  expect(nodes.map(({ x, y, name }) => [x, y, name])).toEqual([
    [80, 67.5, 'twelve-chars'],
    [80, 122.5, 'twelve-chars'],
    [80, 177.5, 'twelve-chars'],
    [80, 232.5, 'twelve-chars'],
    [520, 150, 'thirteen-c…'],
  ])
})
