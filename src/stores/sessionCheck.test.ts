import { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { http } from '@/app/http'
import { fetchSessionUser, isServiceSilent } from './sessionCheck'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('takes a service for slow at first, and for out of reach once it has let two tries wait', async () => {
  http.defaults.adapter = (config: InternalAxiosRequestConfig) =>
    new Promise((_, fail) => setTimeout(() => fail(new AxiosError('', 'ECONNABORTED', config)), config.timeout))
  let isWanted = true
  const check = fetchSessionUser('T', () => isWanted)
  await vi.advanceTimersByTimeAsync(7900)
  expect(isServiceSilent.value).toBe(false)
  await vi.advanceTimersByTimeAsync(200)
  expect(isServiceSilent.value).toBe(true)
  isWanted = false
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await check).toBeUndefined()
  expect(isServiceSilent.value).toBe(false)
})
