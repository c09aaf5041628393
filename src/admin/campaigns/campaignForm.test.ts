import { expect, it } from 'vitest'
import { withChanges } from '@/shared/forms/changes'
import { fakeService } from '@/testing/fakeService'
import type { CampaignForm } from '@/types/campaign'
import { saveCampaign } from './api'
import { changed, emptyCampaign, formOf, keptWhole, scheduleQuestion, stoppedAs } from './campaignForm'
import { canPause, scheduleText } from './texts'

it('drops what another schedule or audience makes void', () => {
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

it('sends the time in the field as UTC, and no time only for an emptied field', async () => {
  const sent = fakeService(() => ({ success: true }))
  // The service means Indian time where it writes no time zone.
  for (const scheduled_at of ['2026-01-05 10:00:00', '2026-01-05T10:00:00+05:30', '', null])
    await saveCampaign('4', { ...emptyCampaign(), scheduled_at })
  const times = sent.map(({ body }) => (body as CampaignForm).scheduled_at)
  expect(times).toEqual(['2026-01-05T04:30:00.000Z', '2026-01-05T04:30:00.000Z', null, null])
  await expect(saveCampaign('4', { ...emptyCampaign(), scheduled_at: 'soon' })).rejects.toThrow()
  expect(sent).toHaveLength(4)
})

it('fills the form with the values of the record, and with the usual ones where it has none', () => {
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

const PAST = '2020-01-05T10:00:00.000Z'
const FUTURE = '2090-01-05T10:00:00.000Z'
it.each([
  ['for later', { scheduled_at: FUTURE }, {}, undefined, []],
  ['again and again', { schedule_type: 'daily' as const, scheduled_at: PAST }, {}, undefined, []],
  ['too late', { scheduled_at: PAST }, {}, 'Send Now', ['at once', 'All Valid Users']],
  [
    'too late for two',
    { scheduled_at: PAST, target_type: 'specific_users', user_ids: [7, 9] },
    {},
    'Send Now',
    ['2 selected user(s)'],
  ],
  ['once more for later', { scheduled_at: FUTURE }, { hasBegun: true }, 'Send Again', ['gets it again']],
  [
    'once more too late',
    { scheduled_at: PAST },
    { hasBegun: true, isTried: true },
    'Send Again',
    ['gets it again', 'at once', 'All Valid Users'],
  ],
  ['after a lost answer', { scheduled_at: FUTURE }, { isTried: true }, 'Send again?', ['got no answer']],
  [
    'after it was paused',
    { schedule_type: 'daily' as const },
    { stopped: 'paused' },
    'Resume Campaign',
    ['sets it going again'],
  ],
  [
    'for others than were shown',
    { schedule_type: 'daily' as const, target_type: 'all_users' },
    { shown: { ...emptyCampaign(), schedule_type: 'daily' as const, target_type: 'specific_users', user_ids: [7] } },
    'Schedule Campaign',
    ['who gets it', 'All Users'],
  ],
  [
    'for the same people in another order',
    { schedule_type: 'daily' as const, target_type: 'specific_users', user_ids: [7, 9] },
    {
      shown: { ...emptyCampaign(), schedule_type: 'daily' as const, target_type: 'specific_users', user_ids: [9, 7] },
    },
    undefined,
    [],
  ],
  [
    'for another time than was shown',
    { schedule_type: 'hourly' as const },
    { shown: { ...emptyCampaign(), scheduled_at: FUTURE } },
    'Schedule Campaign',
    ['when it goes out: Hourly'],
  ],
])('asks before a campaign is scheduled %s', (_, change, standing, title, texts) => {
  const question = scheduleQuestion({ ...emptyCampaign(), name: 'Spring', ...change }, standing)
  expect(question ? [question.title, question.danger] : []).toEqual(title ? [title, true] : [])
  for (const text of texts) expect(question).toMatchObject({ message: expect.stringContaining(text) })
})

it.each([
  ['paused', 'paused', 'paused'],
  ['draft', 'scheduled', 'draft'],
  ['draft', 'draft', undefined],
  ['scheduled', 'paused', undefined],
  ['completed', 'scheduled', undefined],
])('takes a campaign that is %s, and was %s when the form opened, as stopped: %s', (status, opened, expected) => {
  expect(stoppedAs(status, opened)).toBe(expected)
})

const everyDay = { schedule_type: 'interval', interval_value: 1, interval_unit: 'days' } as const
it.each<[string, Partial<CampaignForm>, Partial<CampaignForm>, Partial<CampaignForm>]>([
  ["a colleague's schedule", {}, { interval_unit: 'minutes' }, { interval_value: 1, interval_unit: 'minutes' }],
  [
    "one's own schedule",
    { interval_value: 2 },
    { interval_unit: 'minutes' },
    { interval_value: 2, interval_unit: 'days' },
  ],
  ['people of both', { user_ids: [7, 8] }, { user_ids: [7, 9] }, { user_ids: [7, 9, 8] }],
  [
    'people who were chosen, and not everybody',
    { user_ids: [7, 8] },
    { target_type: 'all_users', user_ids: [] },
    { target_type: 'specific_users', user_ids: [7, 8] },
  ],
])('saves %s whole', (_, own, theirs, expected) => {
  const before = { ...emptyCampaign(), ...everyDay, target_type: 'specific_users', user_ids: [7] }
  const written = { ...before, ...own }
  const present = { ...before, ...theirs }
  expect(keptWhole(withChanges(present, written, before), written, present)).toMatchObject(expected)
})

it('offers to pause only a campaign that will still go out', () => {
  const all = ['draft', 'scheduled', 'active', 'paused', 'completed', 'cancelled', null]
  expect(all.filter(canPause)).toEqual(['scheduled', 'active'])
})
