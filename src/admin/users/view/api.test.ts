import { expect, it } from 'vitest'
import { fakeService } from '@/testing/fakeService'
import { fetchTroubleshooting, fetchUserView } from './api'

it('shows a user whose answer holds no list, or no record, where there should be one', async () => {
  const odd = { 1: {} }
  fakeService(() => ({
    data: { user: { id: 7, demateAccounts: odd }, bots: odd, trades: [null, { id: 3 }], tokens: [null] },
  }))
  const view = await fetchUserView(7)
  expect(view).toMatchObject({ user: { id: 7, demateAccounts: [] }, bots: [], trades: [{ id: 3 }], orderManagers: [] })
  expect(await fetchTroubleshooting(7)).toMatchObject({ tokens: [], support_conversations: [], recent_activity: [] })
})
