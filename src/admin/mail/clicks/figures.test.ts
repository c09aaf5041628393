import { describe, expect, it } from 'vitest'
import type { ClickedCampaign, EmailClick, EmailClickStats } from '@/types/emailClicks'
import {
  ageOf,
  campaignMix,
  dailyAverage,
  deviceOf,
  foundClicks,
  linkWidth,
  metricsOf,
  peakOf,
  clickRateTone,
  statsIn,
  type ShownStats,
} from './figures'

const campaign = (given: Partial<ClickedCampaign> = {}): ClickedCampaign => ({
  key: 'a',
  name: 'News',
  clicks: 10,
  share: 10.25,
  users: 5,
  sent: null,
  recipients: null,
  click_rate: null,
  last_clicked_at: null,
  actions: [],
  ...given,
})

describe('headline figures', () => {
  const shown = (summary: Partial<EmailClickStats['summary']>): ShownStats => ({
    days: 14,
    loadedAt: new Date(),
    stats: {
      summary: {
        total: 1234567,
        unique_users: 9,
        campaigns: 2,
        period: 30,
        period_unique_users: 4,
        change_percent: null,
        today: 1,
        this_week: 2,
        this_month: 3,
        ...summary,
      },
      daily_trend: [],
      hourly_trend: [],
      campaigns: [],
      top_users: [],
      recent: [],
    },
  })
  const lineOf = (stats: ShownStats, label: string) =>
    metricsOf(stats, new Date(2026, 2, 10))
      .find((metric) => metric.label === label)
      ?.lines?.flat()

  it('are of the period that was loaded', () => {
    const [total, period] = metricsOf(shown({}), new Date())
    expect(total?.value).toBe('12,34,567')
    expect(period?.label).toBe('Last 14 Days')
    expect(dailyAverage(shown({}))).toBe('2.1')
    expect(lineOf(shown({}), 'Unique Users')?.[0]).toBe('7.5')
    expect(lineOf(shown({ period_unique_users: 0 }), 'Unique Users')?.[0]).toBe('0')
    expect(lineOf(shown({}), 'Today')?.[0]).toBe('33%')
    expect(lineOf(shown({ this_month: 0 }), 'Today')?.[0]).toBe('0%')
    expect(lineOf(shown({}), 'This Month')).toEqual(['10 days elapsed'])
  })

  it.each([
    [0, [{ text: '↑ 0%', tone: 'profit' }, 'vs previous period']],
    [-3.5, [{ text: '↓ 3.5%', tone: 'loss' }, 'vs previous period']],
    [null, ['no prior data']],
  ])('tell a change of %s', (change_percent, line) => {
    expect(lineOf(shown({ change_percent }), 'Last 14 Days')).toEqual(line)
  })
})

it('reads figures that came as texts, and an empty list where there is none', () => {
  const texts = { clicks: '1,200', share: '60.5', users: '3', click_rate: '12.5', actions: [{ clicks: '4' }, null] }
  const { summary, campaigns, recent } = statsIn(
    JSON.parse(JSON.stringify({ summary: { period: '28' }, campaigns: [texts, null], recent: { 1: {} } })),
  )
  expect(summary.period).toBe(28)
  expect(recent).toEqual([])
  expect(campaigns).toMatchObject([{ clicks: 1200, share: 60.5, click_rate: 12.5, actions: [{ clicks: 4 }] }])
  expect(statsIn({ summary, campaigns: [campaign()] }).campaigns[0]?.click_rate).toBeNull()
  expect(() => statsIn({ campaigns: [] })).toThrow()
})

it('adds up all campaigns after the sixth', () => {
  const all = Array.from({ length: 8 }, (_, place) => campaign({ key: String(place) }))
  expect(campaignMix(all.slice(0, 6))).toHaveLength(6)
  expect(campaignMix(all)[6]).toMatchObject({ label: 'Other (2)', count: 20, percentage: 20.5, color: '#f97316' })
})

it('finds the earliest peak, and none where nobody clicked', () => {
  const days = [1, 5, 5].map((clicks, place) => ({ clicks, place }))
  expect(peakOf(days)?.place).toBe(1)
  expect([peakOf([{ clicks: 0 }]), peakOf([])]).toEqual([undefined, undefined])
})

it('keeps the bar of a rarely clicked link visible, and grades click rates', () => {
  expect([linkWidth(1, campaign({ clicks: 900 })), linkWidth(0, campaign({ clicks: 0 }))]).toEqual([2, 0])
  expect([15, 14.9, 5, 4.9].map(clickRateTone)).toEqual(['profit', 'warn', 'warn', 'loss'])
})

it.each([
  ['', 'Unknown'],
  [null, 'Unknown'],
  ['Mozilla/5.0 (iPad; CPU OS 18_2 like Mac OS X)', 'Tablet'],
  ['Mozilla/5.0 (iPhone; CPU iPhone OS 18_2 like Mac OS X)', 'iPhone'],
  ['Mozilla/5.0 (Linux; Android 15; Pixel 8)', 'Android'],
  ['Mozilla/5.0 (Macintosh; Intel Mac OS X 10_15)', 'macOS'],
  ['curl/8', 'Other'],
])('reads from the user agent "%s" the device %s', (user_agent, label) => {
  expect(deviceOf({ user_agent }).label).toBe(label)
})

it.each([
  [90, '1m ago'],
  [24 * 3600 - 60, '23h ago'],
  [7 * 86_400 - 3600, '6d ago'],
  [8 * 86_400, '02 Mar'],
])('writes a time %d seconds ago as "%s"', (seconds, text) => {
  const now = Date.parse('2026-03-10T12:00:00Z')
  expect(ageOf(new Date(now - seconds * 1000).toISOString(), now)).toBe(text)
})

it('finds clicks by any of their texts', () => {
  const click = { occurred_at: '', user_name: null, user_email: null, campaign_name: 'News', action_name: 'Read' }
  const clicks: EmailClick[] = [
    { id: 1, ...click },
    { id: 2, ...click, user_email: 'meera@a.example', target_url: 'https://a.example/PLANS' },
  ]
  const ids = (typed: string) => foundClicks(clicks, typed).map(({ id }) => id)
  expect([ids('  '), ids('news'), ids(' plans '), ids('none')]).toEqual([[1, 2], [1, 2], [2], []])
})
