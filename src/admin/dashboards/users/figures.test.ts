import { expect, it } from 'vitest'
import { ageOf, dayAndTime } from './ages'
import { channelSlices, donut } from '../widgets/slices'
import { headlineOf, newThisWeek } from './headline'
import { channelBadge, statusBadge } from './people'

const NOW = new Date('2026-03-14T00:30:00+05:30')

it.each([
  ['2026-03-14T00:05:00+05:30', 'Today 12:05 am'],
  ['2026-03-13T23:50:00+05:30', 'Yesterday 11:50 pm'],
  ['2026-03-08T09:00:00+05:30', '6 days ago 09:00 am'],
  ['2026-03-07T09:00:00+05:30', '7 Mar 09:00 am'],
  [null, '—'],
])('writes the time %s as "%s", with days counted by the calendar', (time, text) => {
  expect(dayAndTime(time, NOW)).toBe(text)
})

it('tells the age of the figures in minutes and hours', () => {
  const after = (minutes: number) => ageOf(NOW, new Date(NOW.getTime() + minutes * 60_000))
  expect(ageOf(undefined, NOW)).toBe('')
  expect(after(0.9)).toBe('just now')
  expect(after(1)).toBe('1 min ago')
  expect(after(59)).toBe('59 min ago')
  expect(after(150)).toBe('2h ago')
})

const failed = { data: null, failed: 'Lost' }
const open = { today: failed, growth: failed, onboarding: failed, declined: failed }
const shown = (label: string, ...given: Parameters<typeof headlineOf>) => {
  const { value, tone, lines } = headlineOf(...given).find((metric) => metric.label === label) ?? {}
  return [value, tone, lines?.[0]?.[0]]
}

it('adds up the newest seven days, or fewer if there are no more', () => {
  expect([newThisWeek([9, '1', 1, 1, 1, 1, 1, 1]), newThisWeek([2, null]), newThisWeek()]).toEqual([7, 2, 0])
})

it('shows shares of all users, also when there are none, and reads texts as numbers', () => {
  expect(shown('Paid Plan', { totalUsers: 0, paidPlanUsers: 0 }, open)[2]).toMatchObject({ text: '0.0% of total' })
  expect(shown('Inactive Users', { totalUsers: '4000', inactiveUsers: '1000' }, open)).toEqual([
    '1,000',
    'loss',
    { text: '25.0% of total', tone: 'loss' },
  ])
  expect(shown('Avg P&L / Trade', { averagePnlPerTrade: -12.5, totalBots: 3 }, open)).toEqual([
    '₹12.5',
    'loss',
    { text: '3 active bots' },
  ])
})

it('shows a dash instead of 0 for figures that could not be loaded', () => {
  expect(shown('Declined Signups', {}, open)).toEqual(['—', undefined, 'Not loaded'])
  const onboarding = { data: { completionRate: 40, totalCompleted: 5 }, failed: null }
  expect(shown('Onboarding Rate', {}, { ...open, onboarding })).toEqual(['40.0%', 'warn', { text: '5 completed' }])
})

it('gives a channel the same colour in whatever order the channels come', () => {
  const slices = channelSlices({
    channels: ['Telegram', 'Fax', 'Email'].map((label) => ({ label, count: 1, percentage: 1 })),
  })
  expect(donut(slices, 'users', 3).palette).toEqual(['#22c55e', '#5a6577', '#60a5fa'])
})

const person = { id: 1, name: 'A', email: '', created_at: '', telegram_id: null, google_id: null }

it('names how a user signs in, and whether the account is locked, active or pending', () => {
  expect(channelBadge({ ...person, google_id: '1', telegram_id: 2 }).value).toBe('Google')
  expect(channelBadge({ ...person, telegram_id: 2 }).value).toBe('Telegram')
  expect(statusBadge({ ...person, locked: true, status: 'active' }).value).toBe('Locked')
  expect(statusBadge({ ...person, status: 'pending', has_bots: true }).value).toBe('Active')
  expect(statusBadge({ ...person, status: 'pending' }).value).toBe('Pending')
})
