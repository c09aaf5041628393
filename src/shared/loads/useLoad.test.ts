import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { notify } from '@/shared/steps/notify'
import { deferred } from '@/testing/deferred'
import { endSession } from './sessionGuard'
import { useLoad, type LoadOptions } from './useLoad'

vi.mock('@/shared/steps/notify', () => ({ notify: vi.fn() }))

beforeEach(() => {
  vi.mocked(notify).mockClear()
  vi.spyOn(console, 'error').mockImplementation(() => {})
})

/** A loader whose answers the test gives, in any order. */
function controlled(options: LoadOptions = {}) {
  const requests: ReturnType<typeof deferred<string[]>>[] = []
  const scope = effectScope()
  const fetcher = () => {
    const request = deferred<string[]>()
    requests.push(request)
    return request.promise
  }
  const loader = scope.run(() => useLoad(fetcher, { initial: [], immediate: false, ...options }))
  if (!loader) throw new Error('The scope did not run')
  return { ...loader, requests, scope }
}

it('shows the newest answer, whatever order they arrive in', async () => {
  const { data, loading, load, requests } = controlled()
  const older = load()
  const newer = load({ silent: true })
  requests[1]?.resolve(['new'])
  expect(await newer).toBe(true)
  expect(loading.value).toBe(false)
  requests[0]?.resolve(['old'])
  expect(await older).toBe(false)
  expect(data.value).toEqual(['new'])
})

it.each(['screen', 'session'])('drops an answer after its %s has ended', async (end) => {
  const { data, failed, load, requests, scope } = controlled({ report: 'notice' })
  const answered = load()
  const refused = load()
  if (end === 'screen') scope.stop()
  else endSession()
  requests[0]?.resolve(['late'])
  requests[1]?.reject(new Error('late'))
  await Promise.all([answered, refused])
  expect(data.value).toEqual([])
  expect(failed.value).toBe(null)
  expect(notify).not.toHaveBeenCalled()
})

it('forgets what it shows when the session ends', async () => {
  const { data, load, requests } = controlled()
  const loaded = load()
  requests[0]?.resolve(['mine'])
  await loaded
  expect(data.value).toEqual(['mine'])
  endSession()
  expect(data.value).toEqual([])
})

it.each([
  ['keep', ['shown']],
  ['empty', []],
] as const)('after a failure with "%s" shows %j', async (onFailure, left) => {
  const { data, failed, load, requests } = controlled({ onFailure, report: 'notice', failureText: 'No bots came' })
  const first = load()
  requests[0]?.resolve(['shown'])
  await first
  const second = load()
  requests[1]?.reject(new Error('Network Error'))
  expect(await second).toBe(false)
  expect(data.value).toEqual(left)
  expect(failed.value).toBe('No bots came')
  expect(notify).toHaveBeenCalledExactlyOnceWith('negative', 'No bots came')
})

it('takes `success: false` for a failure, and stays quiet on a silent load', async () => {
  const refused = { success: false, message: 'Not now' }
  const { failed, loading, load } = useLoad(() => Promise.resolve(refused), {
    initial: refused,
    immediate: false,
    report: 'notice',
  })
  const loaded = load({ silent: true })
  expect(loading.value).toBe(false)
  expect(await loaded).toBe(false)
  expect(failed.value).toBe('Not now')
  expect(notify).not.toHaveBeenCalled()
})
