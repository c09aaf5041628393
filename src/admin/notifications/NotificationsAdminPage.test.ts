import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeService, Refusal } from '@/testing/fakeService'
import type { Notification, NotificationSend } from '@/types/notification'
import type { RowAction } from '@/ui/RowActions.vue'
import NotificationsAdminPage from './NotificationsAdminPage.vue'
import { emptySend, formOf, isComplete, publish } from './publishing'

vi.mock('@/shared/steps/notify')
vi.mock('@/shared/steps/confirmAction')
enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
})

const words = { title: 'Tonight', message: 'We rest' }

it.each<[Partial<NotificationSend>, string, object]>([
  [{ is_pinned: true }, 'public', { channel_type: 'announcement', is_pinned: true }],
  [{}, 'public', { channel_type: 'announcement' }],
  [{ is_pinned: true, channel_type: 'bot' }, 'public', { channel_type: 'bot' }],
  [{ target_type: 'users', user_ids: [4, 7] }, 'users', { channel_type: 'announcement', user_ids: [4, 7] }],
])('publishes %j to /%s', async (given, path, body) => {
  const sent = fakeService(() => ({ success: true }))
  await publish({ ...emptySend(), ...words, ...given })
  expect(sent).toMatchObject([{ verb: 'post', path: `/v1/admin/notifications/${path}` }])
  expect(sent[0]?.body).toEqual({ ...words, ...body })
})

it('reads whether a notice is pinned, also from null and from a number', () => {
  const row: unknown = { ...notice(5), is_pinned: null }
  expect([row, { ...notice(5), is_pinned: 1 }].map((one) => formOf(one as Notification).is_pinned)).toEqual([
    false,
    true,
  ])
})

it('accepts blanks as title and message, but needs somebody to send to', () => {
  const form = { ...emptySend(), title: ' ', message: ' ' }
  expect(isComplete(form)).toBe(true)
  expect(isComplete({ ...form, message: '' })).toBe(false)
  expect(isComplete({ ...form, target_type: 'users' })).toBe(false)
})

const stubs = {
  QPage: { template: '<div><slot /></div>' },
  QIcon: true,
  QBtn: true,
  QSkeleton: true,
  SendNotificationForm: true,
  RowActions: { name: 'RowActions', props: ['actions'], template: '<i />' },
}

const notice = (id: number, given: Partial<Notification> = {}): Notification => ({
  id,
  ...words,
  channel_type: 'announcement',
  created_at: '2026-03-10T06:00:00Z',
  is_pinned: false,
  is_read: false,
  read_at: null,
  data: null,
  ...given,
})

async function open(rows: Notification[]) {
  const state: { refused?: string } = {}
  const sent = fakeService(({ path, verb }) => {
    if (state.refused && path.includes(state.refused)) return new Refusal(500)
    return verb === 'get' ? { data: rows } : { success: true, sent_count: 12 }
  })
  const page = mount(NotificationsAdminPage, { global: { stubs } })
  await flushPromises()
  const actions = (place = 0): RowAction[] =>
    page.findAllComponents({ name: 'RowActions' })[place]?.props('actions') ?? []
  const press = async (name: string) => {
    sent.splice(0)
    actions()
      .find((action) => action.name === name)
      ?.run?.()
    await flushPromises()
    return sent.map(({ verb, path }) => `${verb} ${path.replace('/v1/', '')}`)
  }
  return { page, state, actions, press }
}

it.each([
  ['Pin announcement', false, 'post admin/notifications/5/pin', 'Announcement pinned'],
  ['Unpin announcement', true, 'post admin/notifications/5/unpin', 'Announcement unpinned'],
  ['Republish notification', false, 'post admin/notifications/5/republish', 'Notification republished to 12 user(s)'],
  ['Delete notification', false, 'delete admin/notifications/5', 'Notification deleted successfully'],
])('"%s" sends its request, and loads the list again', async (name, is_pinned, request, text) => {
  const { press } = await open([notice(5, { is_pinned })])
  expect(await press(name)).toEqual([request, expect.stringMatching(/^get notifications/)])
  expect(vi.mocked(notify).mock.calls.map(([, shown]) => shown)).toEqual([text])
})

it('pins only announcements, deletes nothing unasked, and keeps its rows when a refresh fails', async () => {
  const { page, state, actions, press } = await open([notice(5), notice(6, { channel_type: 'bot' })])
  expect(actions(1).map(({ name }) => name)).not.toContain('Pin announcement')
  vi.mocked(confirmAction).mockResolvedValue(false)
  expect(await press('Delete notification')).toEqual([])
  state.refused = '/v1/notifications'
  await press('Pin announcement')
  expect(page.findAll('li')).toHaveLength(2)
  expect(page.text()).toContain('may be out of date')
})
