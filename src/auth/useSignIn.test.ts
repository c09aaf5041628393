import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { useAuthStore } from '@/stores/authStore'
import type { SessionUser } from '@/types/session'
import { useSignIn, useSignInScreen } from './useSignIn'

const takeBack = vi.fn()
vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn(), passingNotice: () => takeBack }))

const user: SessionUser = {
  id: 7,
  name: 'Asha',
  email: 'asha@pillai.in',
  email_verified_at: '',
  created_at: '',
  role: 5,
  telegram_id: null,
  google_id: null,
}

/** Opens a sign-in screen at an address, and records the moves that it makes. */
async function openScreen(address: string) {
  const page = { template: '<i />' }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/:any(.*)*', component: page }] })
  await router.push(address)
  let signIn: ReturnType<typeof useSignIn> | undefined
  const setup = () => {
    useSignInScreen()
    signIn = useSignIn()
    return () => null
  }
  mount({ setup }, { global: { plugins: [router] } })
  if (!signIn) throw new Error('The screen did not start')
  const moves: string[] = []
  router.beforeEach((to) => void moves.push(to.fullPath))
  return { signIn, moves }
}

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
})

test.each([
  ['/login?redirect=/bots?page=2', '/trades', '/bots?page=2'],
  ['/login?redirect=//evil.example', '/trades', '/trades'],
  ['/login?redirect=/logout', 'https://evil.example', '/dashboard'],
  ['/login', '', '/dashboard'],
])('a sign-in at %s, with %s saved, moves once, to %s', async (address, saved, destination) => {
  const auth = useAuthStore()
  auth.setRedirectPath(saved)
  const { signIn, moves } = await openScreen(address)
  expect(await signIn.signInBy(() => auth.storeToken('T', user))).toBe(true)
  await flushPromises()
  expect(moves).toEqual([destination])
  expect(auth.getRedirectPath()).toBe(null)
})

test('a sign-in without a session stays, and a session from another tab moves on', async () => {
  const auth = useAuthStore()
  const { signIn, moves } = await openScreen('/login?redirect=/bots')
  expect(await signIn.signInBy(() => undefined)).toBe(false)
  await expect(signIn.signInBy(() => Promise.reject(new Error('No')))).rejects.toThrow('No')
  expect(moves).toEqual([])
  auth.storeToken('T', user)
  await flushPromises()
  expect(moves).toEqual(['/bots'])
})

test('the notice of a failed sign-in is gone before the next one begins', async () => {
  const { signIn } = await openScreen('/login')
  signIn.complain('Wrong email or password')
  expect(takeBack).not.toHaveBeenCalled()
  await signIn.signInBy(() => expect(takeBack).toHaveBeenCalledOnce())
})
