import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import { notify } from '@/shared/steps/notify'
import { useAuthStore } from '@/stores/authStore'
import type { DemoUsers } from '@/types/session'
import { useDemoMode } from './useDemoMode'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(notify).mockClear()
  vi.useFakeTimers()
  return () => vi.useRealTimers()
})

function createDemo(answer: DemoUsers | false) {
  const auth = useAuthStore()
  const load = vi.spyOn(auth, 'fetchDemoUsers').mockImplementation(() => {
    if (answer) auth.demoUsers = answer
    return Promise.resolve(answer)
  })
  const email = ref('')
  const password = ref('')
  const demo = useDemoMode(email, password)
  const click = async (times: number) => {
    for (let click = 0; click < times; click++) await demo.clickLogo()
  }
  return { ...demo, email, password, load, click }
}

const notices = () => vi.mocked(notify).mock.calls.map(([, text]) => text)

test('five quick clicks open the first account, the next one closes it', async () => {
  const demo = createDemo({ Trader: { email: 'a@b.in', password: '' }, Staff: { email: 'c@d.in', password: 'word' } })
  await demo.click(1)
  expect(demo.badgeShown.value).toBe(false)
  await demo.click(3)
  expect(demo.badgeShown.value).toBe(true)
  expect(demo.clickCount.value).toBe(4)
  await demo.click(1)
  expect(demo.load).toHaveBeenCalledExactlyOnceWith(true)
  expect(demo.active.value).toBe(true)
  expect(demo.email.value).toBe('a@b.in')
  expect(demo.password.value).toBe('a@b.in')

  demo.choose('Staff')
  expect(demo.password.value).toBe('word')
  demo.choose('Trader')
  expect(demo.password.value).toBe('word')

  await demo.click(1)
  expect(demo.active.value).toBe(false)
  expect(demo.email.value).toBe('')
  expect(demo.password.value).toBe('')
  expect(notices()).toEqual(['2 more clicks to show demo accounts', 'Secure mode activated', 'Demo mode deactivated'])
})

test('a click counts for less than a minute', async () => {
  const demo = createDemo(false)
  await demo.click(1)
  vi.advanceTimersByTime(60_000)
  await demo.click(4)
  expect(demo.clickCount.value).toBe(4)
  expect(demo.load.mock.calls.length).toBe(0)
})

test('without demo accounts the form stays as it is', async () => {
  const demo = createDemo(false)
  demo.email.value = 'me@b.in'
  await demo.click(5)
  expect(demo.active.value).toBe(false)
  expect(demo.email.value).toBe('me@b.in')
  expect(notices().at(-1)).toBe("Couldn't load demo users. Try again.")
})
