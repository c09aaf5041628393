import { expect, it } from 'vitest'
import { changed, emptyCampaign, formOf } from './campaignForm'
import { canPause, scheduleText } from './texts'

it('takes along what another schedule or audience makes void', () => {
  const once = {
    ...emptyCampaign(),
    scheduled_at: '2026-01-05T10:00:00Z',
    target_type: 'specific_users',
    user_ids: [7],
  }
  const daily = changed(once, { schedule_type: 'daily' })
  expect(daily).toMatchObject({ scheduled_at: null, user_ids: [7] })
  expect(changed(daily, { schedule_type: 'once' }).scheduled_at).toBeNull()
  expect(changed(once, { target_type: 'all_users' }).user_ids).toEqual([])
  expect(changed({ ...once, interval_unit: 'hours' }, { schedule_type: 'interval' }).interval_unit).toBe('hours')
})

it('fills the form with what the record has, and keeps empty texts', () => {
  const form = formOf({ id: 4, subject: '', channel: null, interval_unit: 'hours', users: [{ id: 7 }, { id: 9 }] })
  expect(form).toEqual({ ...emptyCampaign(), interval_unit: 'hours', user_ids: [7, 9] })
})

it.each([
  [{ id: 1, schedule_type: 'interval' as const }, 'Every 1 days'],
  [{ id: 1, schedule_type: 'custom' as const, schedule_cron: '' }, 'Custom'],
  [{ id: 1, schedule_type: 'once' as const }, 'Once'],
])('writes the schedule of %j as %s', (campaign, text) => {
  expect(scheduleText(campaign)).toBe(text)
})

it('pauses only what will go out', () => {
  const all = ['draft', 'scheduled', 'active', 'paused', 'completed', 'cancelled', null]
  expect(all.filter(canPause)).toEqual(['scheduled', 'active'])
})
