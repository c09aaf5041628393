import { flushPromises } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { ServiceFailure } from '@/shared/answers/failures'
import { notify } from '@/shared/steps/notify'
import { useProviderConfig } from './useProviderConfig'

vi.mock('@/shared/steps/notify')
beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.mocked(notify).mockReset()
})

const LOST = new ServiceFailure('Network Error')
const REFUSED = new ServiceFailure('Out of order', { status: 503 })

async function open() {
  const load = vi.fn<() => Promise<unknown>>().mockResolvedValue({ data: { X_CURRENCY: 'INR' } })
  const save = vi.fn().mockResolvedValue({ success: true })
  const provider = useProviderConfig<{ api_key: string }>({ prefix: 'X_', initial: { X_SECONDS: 900 }, load, save })
  await provider.load()
  return { provider, load, save }
}

it('keeps the settings that an answer leaves out, and all of them after an answer without any', async () => {
  const { provider, load } = await open()
  expect(provider.config).toEqual({ X_SECONDS: 900, X_CURRENCY: 'INR' })
  load.mockResolvedValue({ X_SECONDS: 60 })
  await provider.load()
  expect(provider.config).toEqual({ X_SECONDS: 60, X_CURRENCY: 'INR' })

  for (const answer of ['<html>', { data: null }, { data: [] }]) {
    load.mockResolvedValue(answer)
    expect(await provider.load()).toBe(false)
    expect(provider.config).toEqual({ X_SECONDS: 60, X_CURRENCY: 'INR' })
  }
  expect(notify).toHaveBeenLastCalledWith('negative', 'Failed to load provider config')
})

it('loads the settings again after a successful save, without hiding the fields', async () => {
  const { provider, load, save } = await open()
  load.mockClear()
  save.mockRejectedValueOnce(REFUSED)
  expect(await provider.save({ api_key: ' new ' }, 'Saved')).toBe(false)
  expect(notify).toHaveBeenLastCalledWith('negative', 'Save failed')
  expect(load).not.toHaveBeenCalled()

  const hidden: boolean[] = []
  load.mockImplementation(() => {
    hidden.push(provider.loading)
    return Promise.resolve({ X_CURRENCY: 'INR' })
  })
  expect(await provider.save({ api_key: ' new ' }, 'Saved')).toBe(true)
  expect(save.mock.lastCall?.[0]).toEqual({ api_key: ' new ' })
  expect(notify).toHaveBeenLastCalledWith('positive', 'Saved')
  expect(hidden).toEqual([false])
})

it('says that a form was not saved when the settings could not be read first', async () => {
  const { provider, load, save } = await open()
  load.mockRejectedValueOnce(LOST)
  expect(await provider.saveForm(() => ({ api_key: 'new' }), 'Saved')).toBe(false)
  expect(notify).toHaveBeenLastCalledWith('negative', 'Save failed')
  expect(save).not.toHaveBeenCalled()
  expect(await provider.saveForm(() => ({ api_key: 'new' }), 'Saved')).toBe(true)
})

it('saves nothing after a request without an answer until the settings have loaded', async () => {
  const { provider, load, save } = await open()
  load.mockRejectedValue(LOST)
  save.mockRejectedValueOnce(LOST)
  await provider.save({ api_key: 'new' }, 'Saved')
  await provider.save({ api_key: 'new' }, 'Saved')
  expect(save).toHaveBeenCalledOnce()
  load.mockResolvedValue({ X_CURRENCY: 'INR' })
  await provider.save({ api_key: 'new' }, 'Saved')
  await provider.save({ api_key: 'new' }, 'Saved')
  await flushPromises()
  expect(save).toHaveBeenCalledTimes(2)
})
