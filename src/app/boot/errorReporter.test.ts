import { beforeEach, describe, expect, test, vi } from 'vitest'
import type { FrontendErrorReport } from '@/types/system'
import { Refusal, type SentRequest } from '@/testing/fakeService'

const STALE = 'Failed to fetch dynamically imported module: /assets/x.js'
let sent: SentRequest[]
const reports = () => sent.map((request) => request.body as FrontendErrorReport)
const error = (message: string, stack: string) => Object.assign(new Error(message), { stack })

/** Starts the reporter and the probe anew, as a page load does. The browser's storage stays. */
async function loadPage(): Promise<void> {
  vi.resetModules()
  console.error = vi.fn()
  sent = (await import('@/testing/fakeService')).fakeService(() => new Refusal(401))
  const { errorReporterBoot } = await import('./errorReporter')
  errorReporterBoot()
}

beforeEach(async () => {
  sessionStorage.clear()
  vi.useFakeTimers({ now: 1_000_000 })
  return async () => {
    vi.useRealTimers()
  }
})
beforeEach(loadPage)

describe('a logged error', () => {
  test('is reported once, cut to length, with the stack of either argument', async () => {
    const text = 'x'.repeat(6000)
    console.error(text, { status: 500 })
    console.error(text)
    console.error('Error fetching bot:', error('No answer', 'at a'))
    console.error(error('Broken', 'at b'))
    console.error(error('Broken', 'at c'))
    console.error({ not: 'reported' })
    await expect.poll(() => sent).toHaveLength(4)
    expect(reports().map(({ message, stack }) => [message.length, stack])).toEqual([
      [5000, undefined],
      [19, 'at a'],
      [6, 'at b'],
      [6, 'at c'],
    ])
  })

  test('is no longer reported after twenty others', async () => {
    for (let n = 1; n <= 25; n++) console.error(`Error ${n}`)
    await expect.poll(() => sent).toHaveLength(20)
    await vi.advanceTimersByTimeAsync(10)
    expect(sent).toHaveLength(20)
  })

  test('is reported without one-time tokens', async () => {
    window.history.replaceState({}, '', '/login?telegram_token=SECRET')
    console.error('Failed at /reset-password?email=a&token=SECRET')
    await expect.poll(() => sent).toHaveLength(1)
    expect(JSON.stringify(reports())).not.toContain('SECRET')
  })
})

describe('a part of the client that is missing', () => {
  const reload = vi.fn()
  const probe = vi.fn()
  beforeEach(() => {
    reload.mockReset()
    probe.mockReset().mockResolvedValue({ ok: true })
    vi.stubGlobal('fetch', probe)
    vi.spyOn(window.location, 'reload').mockImplementation(reload)
  })

  test('reloads the page when the server answers, at most every 10 seconds', async () => {
    console.error(STALE)
    console.error(`${STALE} again`)
    await expect.poll(() => reload).toHaveBeenCalledOnce()
    await vi.advanceTimersByTimeAsync(9000)
    console.error(STALE)
    expect(probe).toHaveBeenCalledOnce()
    await vi.advanceTimersByTimeAsync(1000)
    console.error(`${STALE} later`)
    await expect.poll(() => reload).toHaveBeenCalledTimes(2)
  })

  test('does not reload the page again and again when that brings the same release', async () => {
    console.error(STALE)
    await expect.poll(() => reload).toHaveBeenCalledOnce()
    await loadPage()
    await vi.advanceTimersByTimeAsync(60_000)
    console.error(STALE)
    expect(probe).toHaveBeenCalledOnce()
    await vi.advanceTimersByTimeAsync(9 * 60_000)
    console.error(`${STALE} later`)
    await expect.poll(() => reload).toHaveBeenCalledTimes(2)
  })

  test('calls nobody back who is leaving, and is not reported then', async () => {
    const leave = () => window.dispatchEvent(new Event('beforeunload'))
    leave()
    console.error(STALE)
    await vi.advanceTimersByTimeAsync(10_000)
    expect(probe).not.toHaveBeenCalled()
    expect(sent).toHaveLength(0)

    // The page stands there after all. Then somebody leaves while the server is asked.
    console.error(STALE)
    leave()
    await vi.advanceTimersByTimeAsync(10)
    expect(probe).toHaveBeenCalledOnce()
    expect(reload).not.toHaveBeenCalled()
  })

  test.each(['click', 'popstate'])('is mended for somebody who has stayed, as a %s shows', async (sign) => {
    window.dispatchEvent(new Event('beforeunload'))
    window.dispatchEvent(new Event(sign))
    console.error(STALE)
    await expect.poll(() => reload).toHaveBeenCalledOnce()
  })

  test('leaves the page as it is while the server does not answer', async () => {
    probe.mockResolvedValue({ ok: false })
    const event = Object.assign(new Event('unhandledrejection', { cancelable: true }), { reason: new Error(STALE) })
    window.dispatchEvent(event)
    await vi.advanceTimersByTimeAsync(10)
    expect(event.defaultPrevented).toBe(true)
    expect(probe.mock.calls.length).toBe(1)
    expect(reload.mock.calls.length).toBe(0)
  })
})
