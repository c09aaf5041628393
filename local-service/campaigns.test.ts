import { afterEach, beforeEach, expect, it } from 'vitest'
import type { Campaign, CampaignLog } from '@/types/campaign'
import { startService, type RunningService } from './runningService'

let running: RunningService
beforeEach(async () => {
  running = await startService()
})
afterEach(() => running.stop())

it('remembers who has got a campaign, however the campaign is changed since', async () => {
  const staff = running.tokenOf('Administrator')
  const path = '/api/v1/admin/campaigns/2'
  const campaign = running.service.world.campaigns.find(({ id }) => id === 2)
  if (!campaign) throw new Error('Campaign 2 is missing')
  campaign.target_type = 'specific_users'
  campaign.user_ids = [11, 12]
  const { body } = await running.send<{ data: Campaign }>('GET', path, staff)
  const logs = async () => {
    const { body } = await running.send<{ data: { data: CampaignLog[] } }>('GET', `${path}/logs`, staff)
    return body.data.data.map(({ id }) => id)
  }
  const save = (change: object) => running.send('PUT', path, staff, { ...body.data, user_ids: [11, 12], ...change })
  const before = await logs()
  expect(before).toHaveLength(4)
  await save({ status: 'draft' })
  expect(await logs()).toEqual(before)
  await save({ status: 'scheduled', scheduled_at: '2026-04-01T06:00:00Z' })
  expect(await logs()).toEqual(before)

  // The campaign's time has passed: saved as scheduled, it goes out to everybody again.
  await save({ status: 'scheduled' })
  running.pass(60)
  const after = await logs()
  expect(after.slice(4)).toEqual(before)
  expect(new Set(after).size).toBe(8)
})
