import { afterEach, beforeEach, expect, it } from 'vitest'
import type { EmailClickStats } from '@/types/emailClicks'
import { startService, type RunningService } from './runningService'

let running: RunningService
beforeEach(async () => void (running = await startService()))
afterEach(() => running.stop())

it('counts every click once by day, hour, link and campaign', async () => {
  const path = '/api/v1/admin/email-click-stats?days=14'
  expect(await running.send('GET', path, running.tokenOf('Trader'))).toMatchObject({ status: 403 })
  const { body } = await running.send<{ data: EmailClickStats }>('GET', path, running.tokenOf('Administrator'))
  const { summary, daily_trend, hourly_trend, campaigns } = body.data
  const sum = (rows: readonly { clicks: number }[]) => rows.reduce((total, { clicks }) => total + clicks, 0)
  const links = campaigns.flatMap(({ actions }) => actions)
  expect(summary.period).toBeGreaterThan(50)
  expect([daily_trend, hourly_trend, campaigns, links].map(sum)).toEqual(Array(4).fill(summary.period))
  expect(daily_trend.length).toBe(14)
  expect(daily_trend.at(-1)?.clicks).toEqual(summary.today)
})
