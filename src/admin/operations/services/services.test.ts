import { expect, it, vi } from 'vitest'
import { latencyChart, uptimeChart } from './analytics/charts'
import { healthOf, latencyText, latencyTone, logLook, uptimeText, uptimeTone } from './analytics/figures'

it.each([
  [0, '—', 'neutral'],
  [59, '59s', 'profit'],
  [60, '1m 0s', 'warn'],
  [299, '4m 59s', 'warn'],
  ['300', '5m 0s', 'loss'],
  [3600, '1h 0m', 'loss'],
])('writes a latency of %s seconds as %s', (seconds, text, tone) => {
  expect(latencyText(seconds)).toEqual(text)
  expect(latencyTone(seconds)).toEqual(tone)
})

it.each([
  [99, '99%', 'profit'],
  [98.9, '98.9%', 'warn'],
  [95, '95%', 'warn'],
  [94.9, '94.9%', 'loss'],
  [null, '—', 'neutral'],
])('grades an uptime of %s', (percent, text, tone) => {
  expect(uptimeText(percent)).toEqual(text)
  expect(uptimeTone(percent)).toEqual(tone)
})

it('calls the health full while no service is down', () => {
  const overview = { totalLogs: 0, totalUp: 0, totalDown: 0, incidents7d: 0, statusChanges7d: 0, recentDown24h: 0 }
  const health = (totalServices: number, onlineNow: number, offlineNow: number) =>
    healthOf({ ...overview, totalServices, onlineNow, offlineNow })
  expect(health(0, 0, 0)).toEqual({ text: '100%', tone: 'profit' })
  expect(health(10, 9, 1)).toEqual({ text: '90%', tone: 'warn' })
})

it('marks a recovery only after a failed check', () => {
  const icons = [false, null, true].map((previousStatus) => logLook({ status: true, previousStatus }).icon)
  expect(icons).toEqual(['restore', 'check', 'check'])
})

it('tells times as in India, whatever time zone the browser is in', () => {
  vi.stubEnv('TZ', 'America/New_York')
  const { formatX, series } = latencyChart([{ x: '2026-03-14T00:05:07+05:30', y: 1 }])
  const [point] = series[0]?.data ?? []
  expect(point).toMatchObject({ name: '00:05:07' })
  expect(formatX?.(Date.parse('2026-03-14T15:05:07+05:30'))).toBe('15:05')
})

it('draws a missing uptime as 0, and leaves out failures without a time', () => {
  const service = {
    id: 1,
    name: 'Feed',
    key: 'feed',
    currentStatus: true,
    totalLogs: 1,
    upCount: 1,
    downCount: 0,
    uptime24h: null,
    uptime7d: '99.5',
    uptimeOverall: 100,
    avgLatencySeconds: 1,
    maxLatencySeconds: 1,
  }
  const { series } = uptimeChart([service])
  expect(series.map(({ data }) => data)).toEqual([[0], [99.5], [100]])
  expect(latencyChart([{ x: 'never', y: 1 }]).series[0]?.data).toEqual([])
})
