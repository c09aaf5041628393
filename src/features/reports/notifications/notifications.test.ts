import { expect, it } from 'vitest'
import { shortAge } from '@/shared/formats/times'
import type { Notification } from '@/types/notification'
import { dailyReportIn, safeModeIn } from './reportData'
import { emptyTextOf, isLong, NO_FILTERS, shownNotifications } from './shownNotifications'

const one = (id: number, change: Partial<Notification> = {}): Notification => ({
  id,
  title: '',
  message: '',
  channel_type: 'market',
  is_read: false,
  read_at: null,
  is_pinned: false,
  created_at: `2026-03-14T10:0${id}:00Z`,
  data: null,
  ...change,
})

it('lists pinned notifications first, then unread ones, each with the newest first', () => {
  const held = [
    one(1),
    one(2, { is_read: true, data: { type: 'safe_mode' } }),
    one(3, { data: { type: 'other' }, channel_type: 'bot' }),
    one(4, { is_read: true, is_pinned: true }),
  ]
  const ids = (change = {}) => shownNotifications(held, { ...NO_FILTERS, ...change }).map(({ id }) => id)
  expect(ids()).toEqual([4, 3, 1, 2])
  expect(ids({ read: 'read' })).toEqual([4, 2])
  expect(ids({ type: 'regular' })).toEqual([4, 3, 1])
  expect(ids({ type: 'safe_mode' })).toEqual([2])
  expect(ids({ channel: 'bot' })).toEqual([3])
})

it.each([
  ['x'.repeat(180), false],
  ['x'.repeat(181), true],
  ['<b>short</b>', true],
  ['two\nlines', true],
  ['1 < 2', false],
])('offers to show more of the message %j: %s', (message, isOffered) => {
  expect(isLong(message)).toBe(isOffered)
})

it.each([
  [-30, 'Just now'],
  [59 * 60, '59m ago'],
  [60 * 60, '1h ago'],
  [7 * 86_400 - 1, '6d ago'],
  [7 * 86_400, undefined],
])('writes an age of %d seconds as %s', (seconds, text) => {
  expect(shortAge(new Date(0), 'Just now', seconds * 1000)).toBe(text)
})

it('says why no notifications are shown', () => {
  expect(emptyTextOf(0, { ...NO_FILTERS, read: 'read' }).title).toBe('No notifications yet')
  expect(emptyTextOf(3, { ...NO_FILTERS, read: 'unread', type: 'safe_mode' }).title).toBe('No unread notifications')
  expect(emptyTextOf(3, { ...NO_FILTERS, channel: 'bot' }).title).toBe('No notifications')
  expect(emptyTextOf(50, { ...NO_FILTERS, read: 'unread' }, true).title).toBe('None among the newest 50')
})

it("reads a day's report only from complete details, and works out a missing win rate", () => {
  const data = {
    type: 'daily_pnl_report',
    date: '13 Mar',
    net_pnl_report: { invested_capital: 100, profit_loss: -5 },
    trade_counts: { total: 4, profit: 1 },
  }
  expect(dailyReportIn(data)).toMatchObject({ winRate: 25, trades: { total: 4, open: 0 }, topBots: [] })
  expect(dailyReportIn({ ...data, trade_counts: { total: '4' } })).toBeNull()
  expect(dailyReportIn({ ...data, net_pnl_report: null })).toBeNull()
})

it('reads why a bot has stopped only from complete details, with the figures that came', () => {
  const data = {
    type: 'safe_mode',
    bot_id: 4,
    bot_name: 'Swing',
    target_profit: 5,
    timestamp: '2026-03-14T10:00:00Z',
    telegram_sent: false,
  }
  expect(safeModeIn(data)).toMatchObject({ botId: 4, day: null })
  expect(safeModeIn({ ...data, bot_report: {} })).toMatchObject({ day: null })
  expect(safeModeIn({ ...data, bot_report: { tradeCount: '4', profitTradeCount: 3 } })?.day).toMatchObject({
    winRate: 75,
  })
  expect(safeModeIn({ ...data, telegram_sent: 'false' })).toBeNull()
})
