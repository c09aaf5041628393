import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useChannel } from '@/app/useChannel'
import { noteRequest } from '@/shared/outside/paymentsUnderWay'
import { usePlanNews } from './usePlanNews'

vi.mock('@/app/useChannel', () => ({ useChannel: vi.fn() }))

it('asks for a plan that is awaited once the line is there: its notice may have been missed', async () => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  const refresh = vi.fn()
  effectScope().run(() => usePlanNews(refresh))
  const join = async () => {
    vi.mocked(useChannel).mock.lastCall?.[2]?.joined?.('user.7')
    await vi.advanceTimersByTimeAsync(1000)
  }
  await join()
  expect(refresh).not.toHaveBeenCalled()
  noteRequest(true)
  await join()
  expect(refresh).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
