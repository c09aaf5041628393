import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { confirmAction } from '@/shared/steps/confirmAction'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import { fakeMethods } from '@/testing/fakeService'
import { useStopImpersonating } from './useStopImpersonating'

const push = vi.fn()
vi.mock('vue-router', () => ({ useRouter: () => ({ push }) }))
vi.mock('@/shared/steps/confirmAction', () => ({ confirmAction: vi.fn() }))
vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

const user = (id: number) => ({
  id,
  name: `User ${id}`,
  email: '',
  email_verified_at: '',
  created_at: '',
  role: 5,
  telegram_id: null,
  google_id: null,
})
const grant = { admin_id: 2, target_user_name: 'User 11', target_user_email: '' }

describe('the way back from acting as a user', () => {
  beforeEach(() => {
    localStorage.clear()
    setActivePinia(createPinia())
    vi.mocked(notify).mockClear()
    push.mockClear()
    vi.mocked(confirmAction).mockResolvedValue(true)
    useAuthStore().storeToken('user-token', user(11), grant)
  })

  it("restores the administrator's session", async () => {
    const service = fakeMethods({ stopImpersonating: { data: { token: 'admin-token', user: user(2) } } })
    await useStopImpersonating()()
    expect(service.request(0).body).toEqual({ method: 'stopImpersonating', data: { adminId: 2 } })
    expect(useAuthStore()).toMatchObject({ accessToken: 'admin-token', impersonation: null, user: { id: 2 } })
    expect(push).toHaveBeenCalledWith('/admin/users')
  })

  it.each([
    ['a refusal', { success: false, message: 'Not you' }, 'Not you'],
    ['an answer without a session', { data: {} }, 'Failed to stop impersonation'],
  ])('stays where it is after %s', async (_, answer, text) => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined)
    fakeMethods({ stopImpersonating: answer })
    await useStopImpersonating()()
    expect(useAuthStore()).toMatchObject({ accessToken: 'user-token', impersonation: grant })
    expect(notify).toHaveBeenCalledExactlyOnceWith('negative', text)
    expect(push).not.toHaveBeenCalled()
  })

  it('asks nobody without a yes, or when nobody is acted for', async () => {
    const service = fakeMethods()
    vi.mocked(confirmAction).mockResolvedValueOnce(false)
    await useStopImpersonating()()
    useAuthStore().setImpersonation(null)
    await useStopImpersonating()()
    await flushPromises()
    expect(service.requests).toHaveLength(0)
  })
})
