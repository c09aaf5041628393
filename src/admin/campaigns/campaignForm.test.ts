import { expect, it } from 'vitest'
import { changed, emptyCampaign, formOf, scheduleQuestion } from './campaignForm'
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

const [PAST, FUTURE] = ['2020-01-05T10:00:00.000Z', '2090-01-05T10:00:00.000Z']
it.each([
  ['for later', { scheduled_at: FUTURE }, false, undefined, []],
  ['again and again', { schedule_type: 'daily' as const, scheduled_at: PAST }, false, undefined, []],
  ['too late', { scheduled_at: PAST }, false, 'Send Now', ['at once', 'All Valid Users']],
  [
    'too late for two',
    { scheduled_at: PAST, target_type: 'specific_users', user_ids: [7, 9] },
    ...([false, 'Send Now', ['2 selected user(s)']] as const),
  ],
  ['once more for later', { scheduled_at: FUTURE }, true, 'Send Again', ['gets it again']],
  ['once more too late', { scheduled_at: PAST }, true, 'Send Again', ['gets it again', 'at once', 'All Valid Users']],
])('asks before a campaign is scheduled %s', (_, change, isSent, title, texts) => {
  const question = scheduleQuestion({ ...emptyCampaign(), name: 'Spring', ...change }, isSent)
  expect(question ? [question.title, question.danger] : []).toEqual(title ? [title, true] : [])
  for (const text of texts) expect(question).toMatchObject({ message: expect.stringContaining(text) })
})

it('pauses only what will go out', () => {
  const all = ['draft', 'scheduled', 'active', 'paused', 'completed', 'cancelled', null]
  expect(all.filter(canPause)).toEqual(['scheduled', 'active'])
})
