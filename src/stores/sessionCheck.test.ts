import { AxiosError, type InternalAxiosRequestConfig } from 'axios'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { watch } from 'vue'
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

it('takes a service that answers everything late for slow, and repeats no request that was answered', async () => {
  const times: Partial<Record<string, number>> = { 'csrf-cookie': 4900, user: 5100 }
  const asked: string[] = []
  http.defaults.adapter = (config: InternalAxiosRequestConfig) => {
    const name = config.url?.split('/').at(-1) ?? ''
    asked.push(name)
    const time = times[name] ?? 0
    const { timeout = 0 } = config
    return new Promise((answer, fail) => {
      if (time > timeout) setTimeout(() => fail(new AxiosError('', 'ECONNABORTED', config)), timeout)
      else setTimeout(() => answer({ data: { id: 7 }, status: 200, statusText: '', headers: {}, config }), time)
    })
  }
  const told = vi.fn()
  watch(isServiceSilent, told, { flush: 'sync' })
  const check = fetchSessionUser('T', () => true)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await check).toEqual({ id: 7 })
  expect(asked).toEqual(['csrf-cookie', 'csrf-cookie', 'user', 'user'])
  expect(told).not.toHaveBeenCalled()
})
