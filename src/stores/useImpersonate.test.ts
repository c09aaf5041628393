import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { fakeMethods } from '@/testing/fakeService'
import { useAuthStore } from './authStore'
import { useImpersonate } from './useImpersonate'

const push = vi.fn()
vi.mock('vue-router', () => ({ useRouter: () => ({ push }) }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))
vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const user = { id: 11, name: 'Meera', email: 'meera@orvixbot.example', role: 5 }
const impersonating = { admin_id: 2, target_user_name: 'Meera', target_user_email: user.email }

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  push.mockClear()
  vi.mocked(notify).mockClear()
  vi.mocked(confirmAction).mockReset().mockResolvedValue(true)
  vi.spyOn(console, 'error').mockReturnValue()
})

it('asks, and begins the session as the user', async () => {
  fakeMethods({ impersonateUser: { data: { token: 'of-meera', user, impersonating } } })
  expect(await useImpersonate().run(user)).toBe(true)
  expect(confirmAction).toHaveBeenCalledWith(
    expect.objectContaining({ message: 'Login as Meera (meera@orvixbot.example)?' }),
  )
  expect(useAuthStore().accessToken).toBe('of-meera')
  expect(notify).toHaveBeenCalledExactlyOnceWith('info', 'Logged in as Meera', { timeout: 3000 })
  expect(push).toHaveBeenCalledWith('/dashboard')
})

it.each([
  ['fails', { token: 'of-nobody' }, 1],
  ['fails', null, 1],
  ['ignored', { user }, 0],
] as const)('an answer without a whole session begins none, and counts as: %s', async (half, data, notices) => {
  fakeMethods({ impersonateUser: { data } })
  await useImpersonate({ half, asks: false }).run(user)
  expect(confirmAction).not.toHaveBeenCalled()
  expect(notify).toHaveBeenCalledTimes(notices)
  expect(push).not.toHaveBeenCalled()
  expect(localStorage.getItem('auth_token')).toBeNull()
})
