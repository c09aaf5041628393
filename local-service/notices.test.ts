import { afterEach, beforeEach, expect, it } from 'vitest'
import type { Notification, NotificationPage } from '@/types/notification'
import { connect, startService, type RunningService } from './runningService'

let running: RunningService
let staff: string
let trader: string
let other: string
beforeEach(async () => {
  running = await startService()
  staff = running.tokenOf('Administrator')
  trader = running.tokenOf('Trader')
  other = running.tokenOf('New user')
})
afterEach(() => running.stop())

const notice = { channel_type: 'market', title: 'Expiry', message: 'Today' }

it('sends a notice to everybody at once, and remembers for each user whether it was read', async () => {
  const client = await connect(running, trader)
  client.tell('pusher:subscribe', { channel: 'notifications.market' })
  await client.next('pusher_internal:subscription_succeeded')
  await running.send('POST', '/api/v1/admin/notifications/public', staff, notice)
  const { notification } = await client.next<{ notification: Notification }>('notification.created')
  expect(notification).toMatchObject({ ...notice, is_read: false })

  const { id } = notification
  const listed = async (token: string, channel = 'market') => {
    const { body } = await running.send<NotificationPage>('GET', `/api/v1/notifications?channel_type=${channel}`, token)
    return body.data.find((one) => one.id === id)?.is_read
  }
  await running.send('POST', `/api/v1/notifications/${id}/mark-read`, trader)
  expect(await listed(trader)).toBe(true)
  expect(await listed(other)).toBe(false)
  expect(await listed(other, 'bot')).toBeUndefined()
  await running.send('POST', `/api/v1/admin/notifications/${id}/republish`, staff)
  expect(await listed(trader)).toBe(false)
  await running.send('DELETE', `/api/v1/notifications/${id}`, trader)
  expect(await listed(trader)).toBeUndefined()
  expect(await listed(other)).toBe(false)
})

it('sends a notice to the chosen users only, and lets nobody but staff send one', async () => {
  const path = '/api/v1/admin/notifications/users'
  expect(await running.send('POST', path, trader, { ...notice, user_ids: [12] })).toMatchObject({ status: 403 })
  expect(await running.send('POST', path, staff, { ...notice, user_ids: [] })).toMatchObject({ status: 422 })
  await running.send('POST', path, staff, { ...notice, user_ids: [12] })
  const titles = async (token: string) => {
    const { body } = await running.send<NotificationPage>('GET', '/api/v1/notifications?channel_type=market', token)
    return body.data.map(({ title }) => title)
  }
  expect(await titles(other)).toContain('Expiry')
  expect(await titles(trader)).not.toContain('Expiry')
})
