import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { fakeMethods, Refusal } from '@/testing/fakeService'
import { useBrokerSetup } from './useBrokerSetup'

vi.mock('@/shared/steps/notify')
beforeEach(() => void vi.spyOn(console, 'error').mockReturnValue())

it('asks for each broker once, but again after a failure and after an order manager was requested', async () => {
  const service = fakeMethods({
    redirectUrlPreview: { data: { redirectUrl: 'https://orvix.example/callback' } },
    requestOrderManager: { data: { success: true } },
  })
  const broker = ref('upstox')
  const setup = effectScope(true).run(() =>
    useBrokerSetup(
      () => broker.value,
      () => 7,
      { asksOnce: true },
    ),
  )
  if (!setup) throw new Error('There is no setup')
  const asked = () =>
    service.requests
      .splice(0)
      .filter(({ body }) => body.method === 'redirectUrlPreview')
      .map(({ body }) => body.data)
  const look = async (...slugs: string[]) => {
    for (const slug of slugs) {
      broker.value = slug
      await nextTick()
      await flushPromises()
    }
    return asked()
  }
  const of = (slug: string) => ({ broker: slug, id: 7 })

  expect(await look('upstox', 'zerodha', 'upstox')).toEqual([of('upstox'), of('zerodha')])
  expect(setup.preview.value.redirectUrl).toBe('https://orvix.example/callback')

  service.answers.redirectUrlPreview = new Refusal(500)
  expect(await look('dhan', 'upstox')).toEqual([of('dhan')])
  expect(setup.failed.value).toBeNull()
  service.answers.redirectUrlPreview = { data: {} }
  expect(await look('dhan', 'upstox')).toEqual([of('dhan')])

  await setup.request()
  await flushPromises()
  expect(asked()).toEqual([of('upstox')])
  expect(await look('zerodha', 'upstox')).toEqual([])
})
